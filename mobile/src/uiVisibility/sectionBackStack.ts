export const consumeSectionBack = (): boolean => false;
