/** The operations that only administrators need. Nothing imports this file but `administer`. */
export { getArchiveTargets } from '../server/archiveTargets';
export { getSystemInformation, getSystemPluginInfo, getSystemUsageInfo } from '../server/systemInfo';
export { addUser, getUserGroups, getUsers } from '../server/users';
export { getHealth } from '../service/health';
