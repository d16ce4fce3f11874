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
export { processServerDetails } from '../server/ServerDetailInfo';
