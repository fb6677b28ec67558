export { extractErrorMessage } from './extractErrorMessage';
export { notifyError, notifyInfo } from './notify';
