export const useUiVisibility = () => ({ navVisible: (_key: string) => true });
