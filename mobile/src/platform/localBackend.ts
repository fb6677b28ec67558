/** The development backend, for builds without a configured URL. */
export const localBackend = () => 'http://localhost:3000/api';
