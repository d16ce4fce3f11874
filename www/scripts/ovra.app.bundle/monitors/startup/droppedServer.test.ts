/*
 * Takes a recorder off the list of its web service and puts it back, and follows what the stores
 * hold of it. Lists, log-in and record of calls must go with it, while the other recorder keeps
 * its own. A camera on the live page links the two halves: its panel waits for it, and that brings
 * the recorder back without a further call from the test.
 */
import { expect, test, vi } from 'vitest';
import { calmDown, connectSite } from '../../../../../test/browser/connectedSite';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import PanelActions from '../../actions/PanelActions';
import ServiceActions from '../../actions/ServiceActions';
import APIFetchStore from '../../stores/APIFetchStore';
import { getServerStatus } from '../../stores/aggregators/Server';
import CameraStore from '../../stores/CameraStore';
import GroupsStore from '../../stores/GroupsStore';
import PanelStore from '../../stores/PanelStore';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import ServerStore from '../../stores/ServerStore';
import SoftTriggerStore from '../../stores/SoftTriggerStore';
import TourStore from '../../stores/TourStore';
import ViewStore from '../../stores/ViewStore';
import { ConnectionTypes } from '../../types/ConnectionTypes';
import { getServerKey } from '../../types/StoreUtils';

/** How many lists of a recorder are known. */
function countLists(serverKey: string): number {
  const lists = [
    CameraStore.getState().cameras,
    ViewStore.getState().views,
    TourStore.getState().tours,
    GroupsStore.getState().groups,
    SoftTriggerStore.getState().triggers,
    SecurityIntegrationsStore.getState().devices,
  ];
  // A list counts as known as soon as there is an entry for the recorder, even an empty one.
  return lists.filter((byServer) => serverKey in byServer).length;
}

/** Lets time pass until a value is there, at twenty seconds in one. */
const inTime = (getValue: () => unknown) =>
  expect.poll(() => {
    // Time moves before the value is read, so a repetition that falls due in this second can
    // already show. It needs fake timers to be in place.
    vi.advanceTimersByTime(1000);
    return getValue();
  });

test('a recorder that its web service lists no longer goes with all it held, and comes back as it was', async () => {
  const { demo, service } = await connectSite({ recorders: ['northGate', 'warehouse'] });
  const [gone, kept] = [serverNamed('North Gate'), serverNamed('Warehouse')];
  const [goneKey, keptKey] = [getServerKey(gone), getServerKey(kept)];
  const camera = CameraStore.getCameras().find(({ serverKey }) => serverKey === goneKey);
  PanelActions.setCamera({ id: 'live', slot: 0, camera });
  const before = [countLists(goneKey), countLists(keptKey)];

  await demo.removeRecorder(gone.id);
  ServiceActions.lookForServers(service);
  await inTime(ServerStore.getServers).toEqual([kept]);
  await calmDown();
  expect([countLists(goneKey), countLists(keptKey)]).toEqual([0, before[1]]);
  expect([APIFetchStore.getAPIFetchStates(gone), ServerStore.getLoginInfo(gone)]).toEqual([
    undefined,
    undefined,
  ]);
  // The key of the awaited camera's recorder makes bringUpService take the list of recorders for
  // incomplete, so it goes on asking. Without this the recorder added below would not be noticed
  // by itself.
  expect(PanelStore.isCameraAwaited('live', 0)).toBe(true);

  await demo.addRecorder('northGate');
  await inTime(() => PanelStore.getCameraForSlot('live', 0)?.camera.key).toBe(camera?.key);
  await calmDown();
  expect([countLists(goneKey), countLists(keptKey)]).toEqual(before);
  expect(getServerStatus(gone)).toBe(ConnectionTypes.connected);
});
