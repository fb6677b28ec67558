export { MobilePageCardProvider } from './MobilePageCardProvider';
export { MobilePageCardShell } from './MobilePageCardShell';
export { MobilePageCardStrip } from './MobilePageCardStrip';
export { type PageCardContext, useMobilePageCardContextOptional } from './pageCardContext';
export { useSectionBack } from './sectionBackStack';
export { UiBlock } from './UiBlock';
export { useBlockShown } from './useBlockShown';
export { useUiVisibility } from './useUiVisibility';
