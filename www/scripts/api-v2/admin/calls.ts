/** The operations that not every start needs. `Service` says how they load, `administer` when: nothing else imports this file. */

export * from '../camera/settings';
export * from '../events/eventMonitorCalls';
export * from '../events/pushNotificationCalls';
export { addDevice } from '../server/deviceChanges';
export { getDeviceTypes } from '../server/deviceConfigurations';
export { getSerialDevices } from '../server/serialDevices';
export { getSerialProfiles } from '../server/serialProfiles';
export { getSerialInfo } from '../server/serialSupport';
export {
  getSerialData,
  getSerialKeywords,
  getSerialLineMasks,
  getSerialReplacements,
  getSerialRules,
  getStoredSerialData,
} from '../server/serialText';
export { getSystemInformation, getSystemPluginInfo, getSystemUsageInfo } from '../server/systemInfo';
export { addUser } from '../server/userChanges';
export { getUserGroups, getUsers } from '../server/users';
export { videoExport } from '../server/videoExport';
export { createBookmark, getBookmarks } from '../service/bookmarks';
export { getHealth } from '../service/health';
export * from '../serviceConfig/authorization';
export * from '../serviceConfig/certificates';
export * from '../serviceConfig/discovery';
export * from '../serviceConfig/log';
export * from '../serviceConfig/remoteServers';
export { restart, restoreDefaults } from '../serviceConfig/restart';
export { exportWfx, importWfx } from '../serviceConfig/serverList';
export { addServer, deleteServer, getServers, updateServer } from '../serviceConfig/servers';
export * from '../serviceConfig/settings';
export * from '../serviceConfig/status';
export * from '../serviceConfig/updates';
export * from '../video/bookmarkCalls';
export * from '../video/videoPushCalls';
