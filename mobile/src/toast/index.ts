export { extractErrorMessage } from './extractErrorMessage';
export { notifyError, notifyInfo, notifySuccess } from './notify';
