/** What the modules of the library and a few callers of long standing share under `KZWEB2.util.internal`. */
export {
  generateGroupPermissions,
  generateGroupPermissions as mapLegacyPermissions,
  generatePermissionsBitmask,
  generateUserPermissions,
  processUserGroupPermissions,
} from '../permissions/converters';
export { processServerPermissions } from '../permissions/readPermissions';
export { ajax } from '../request/ajax';
export { XSSPost } from '../request/formPost';
export { corsSupported } from '../request/http';
export { updateRequestForXss } from '../request/script';
export { processServerDetails } from '../server/ServerDetailInfo';
export { notifyOnServiceRestart } from '../service/restart';
export { formatOsdInfo } from './osdInfo';
export { parseRtspIpAddress } from './streamAddress';
