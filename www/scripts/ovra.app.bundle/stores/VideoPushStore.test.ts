/*
 * Checks how the store treats answers about messages, backups of other devices and displays that
 * lose their recorders. Each test acts through actions and then reads the store's getters or its
 * storage data. The backup test goes through the real import, so it covers the store's own
 * handling of restored data. Helpers shared with other tests set up the services and recorders.
 */
import { beforeEach, expect, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { forgetRun } from '../../../../test/browser/forgetRun';
import { startInstallation } from '../../../../test/browser/installation';
import { listRecorder } from '../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions from '../actions/ServerActions';
import VideoPushActions from '../actions/VideoPushActions';
import { VideoPushMessageStatuses } from '../types/VideoPushMessageStatuses';
import { importBackup } from '../utils/backup/importBackup';
import VideoPushStore from './VideoPushStore';

const { transmitting, sent, failed } = VideoPushMessageStatuses;

beforeEach(forgetRun);

test('an answer changes only the message that it is about, and nothing that is final', () => {
  const { server } = listRecorder(addService('https://gate.example'));
  const target = new KZWEB2.VideoPushTarget('T1', 'Wall', [server]);
  // Both have the same content and target, so only their identity as objects tells them apart, and
  // that is what the store compares.
  const [first, second] = [1, 2].map(() => new KZWEB2.VideoPushMessage(target, 'Desk', [0]));
  if (!first || !second) throw new Error('Two messages were expected.');
  const getStatus = () => VideoPushStore.getMessageForTarget(target)?.status;

  VideoPushActions.refuseMessage(first);
  // Refusing has already made the status `failed`, which is final, so this answer must change
  // nothing.
  VideoPushActions.setMessageStatus({ message: first, status: transmitting });
  expect(getStatus()).toBe(failed);
  VideoPushActions.sendMessage(second);
  VideoPushActions.setMessageStatus({ message: second, status: transmitting });
  // The second message has taken the first one's place under the target's key, so a late answer
  // about the first is ignored.
  VideoPushActions.setMessageStatus({ message: first, status: sent });
  expect(getStatus()).toBe(transmitting);
  VideoPushActions.clearMessages();
  // After clearing, no message is known for the target, and the answer must not bring one back.
  VideoPushActions.setMessageStatus({ message: second, status: sent });
  expect(VideoPushStore.getMessages()).toEqual([]);
});

// With an empty name and `receive` off, the device takes 'Wall' from the backup but stays no
// display. One that already receives keeps 'Desk'.
test.each([
  { phone: 'no display', own: { name: '', receive: false }, after: { name: 'Wall', receive: false } },
  { phone: 'another display', own: { name: 'Desk', receive: true }, after: { name: 'Desk', receive: true } },
])(
  'the backup of a phone that is a display makes no second one of its name, on $phone',
  async ({ own, after }) => {
    await startInstallation();
    VideoPushActions.loadStorageData({ ...own, guid: 'own' });
    // The backup carries another guid, yet 'own' must remain in both cases, or two devices would
    // share one identity.
    await importBackup({ videoPush: { name: 'Wall', receive: true, guid: 'other' } });
    expect(VideoPushStore.toStorageData()).toEqual({ ...after, guid: 'own' });

    ApplicationActions.resetAllData();
    expect(VideoPushStore.toStorageData()).toEqual({ name: '', receive: false, guid: '' });
  },
);

test('a display goes with the last recorder through which it is reached', () => {
  const service = addService('https://gate.example');
  const { server } = listRecorder(service);
  const wall = new KZWEB2.VideoPushTarget('T1', 'Wall', [server]);
  // 'Nowhere' is given no recorder, so it is left out as soon as the list arrives.
  VideoPushActions.setTargets({ service, targets: [wall, new KZWEB2.VideoPushTarget('T2', 'Nowhere')] });
  // A failed request keeps the displays listed before, so 'Wall' is still there.
  VideoPushActions.refuseTargets(service);
  expect(VideoPushStore.getTargets()).toEqual([wall]);
  // This is the only recorder of 'Wall'; with a second one that stayed, the display would remain.
  ServerActions.disableServer(server);
  expect(VideoPushStore.getTargets()).toEqual([]);
});
