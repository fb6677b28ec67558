/** Where the development backend answers when no address is configured. */
export const localBackend = () => 'http://localhost:3000/api';
