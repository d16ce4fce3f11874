export { processServerPermissions } from '../permissions/readPermissions';
export { getErrorCode, getErrorText } from '../request/errorText';
export * as internal from './internal';
