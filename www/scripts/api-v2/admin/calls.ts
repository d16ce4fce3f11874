/** The operations that most clients never need. Nothing imports this file but `administer`. */
export { getDevicesConfiguration } from '../server/deviceConfigurations';
export {
  getSerialData,
  getSerialKeywords,
  getSerialLineMasks,
  getSerialReplacements,
  getSerialRules,
  getStoredSerialData,
} from '../server/serialText';
export { getSystemInformation, getSystemPluginInfo, getSystemUsageInfo } from '../server/systemInfo';
export { addUser, getUserGroups, getUsers } from '../server/users';
export { getHealth } from '../service/health';
