/*
 * Changes who may use a recorder and what they may do there, and tells whether it is storing and
 * what the site's journal holds. The changes are written straight into the recorder that is found
 * in the shared site.
 */
import { accountTypes } from '../../www/scripts/api-v2/head/permissionTables';
import { takeRights } from '../rights';
import type { Site } from '../Site';
import { asStored } from '../storing';
import type { RecorderSteering } from './RecorderSteering';
import { operators } from './userGroups';

export const steerRecorders = (site: Site): RecorderSteering => ({
  setOffset(recorder, minutesEastOfGreenwich) {
    site.findRecorder(recorder).minutesEastOfGreenwich = minutesEastOfGreenwich;
  },
  addAccounts(recorder, count) {
    const { users } = site.findRecorder(recorder);
    const { name: groupName } = operators();
    // Counts from 1 in each call, so a second call repeats the names. The password is the name:
    // 'Account 3' has 'Account 3'.
    for (let number = 1; number <= count; number++) {
      const name = `Account ${number}`;
      users.push({ name, password: name, groupName, accountType: accountTypes.local });
    }
  },
  manageUsers(recorder, isManaged) {
    site.findRecorder(recorder).hasManagedUsers = isManaged;
  },
  takeRights(recorder, ...rights) {
    const { passthrough, userGroups } = site.findRecorder(recorder);
    // This is the imported function and not the method around it, whose name isn't in scope in its
    // own body.
    for (const group of [passthrough, ...userGroups]) takeRights(group, rights);
  },
  isStoring(id) {
    const recorder = site.findRecorder(id);
    // Compares identity and not content: anything but the very same object means that it is
    // storing.
    return asStored(recorder) !== recorder;
  },
  changes: () => site.journal.changes,
});
