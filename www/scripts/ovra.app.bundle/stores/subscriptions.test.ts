/*
 * Checks that the stores for camera status and soft triggers forget what belongs to a recorder
 * once it, its web service or everything is gone. Each case subscribes twice to a camera and a
 * trigger of three recorders, ends one thing by an action, and compares the names of the recorders
 * that are left in both stores.
 */
import { expect, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import SoftTriggerActions from '../actions/SoftTriggerActions';
import StatusActions from '../actions/StatusActions';
import SoftTriggerStore from './SoftTriggerStore';
import StatusStore from './StatusStore';

test.each([
  { what: 'a recorder that is switched off', end: ServerActions.disableServer, left: ['12', 'far'] },
  {
    what: 'a web service that is switched off',
    end: ({ service }: KZWEB2.Server) => ServiceActions.disableService(service),
    left: ['far'],
  },
  {
    what: 'a web service that is deleted',
    end: ({ service }: KZWEB2.Server) => ServiceActions.deleteService(service),
    left: ['far'],
  },
  { what: 'a reset', end: () => ApplicationActions.resetAllData(), left: [] },
])('$what takes its triggers and subscriptions along, however many want them', ({ end, left }) => {
  // The ids are chosen to be mixed up easily: "12" begins with "1", and the far recorder has the
  // id "1" too, but at another web service. Cameras and triggers are all called "7".
  const near = addService('http://near.example.test/');
  const first = new KZWEB2.Server(near, '1', '1');
  const far = new KZWEB2.Server(addService('http://far.example.test/'), 'far', '1');
  const servers = [first, new KZWEB2.Server(near, '12', '12'), far];
  for (const server of servers) {
    const camera = new KZWEB2.Camera(server, '7');
    const trigger = new KZWEB2.Trigger(server, '7');
    SoftTriggerActions.fetchSoftTriggersSuccess(server, [trigger]);
    for (let count = 0; count < 2; count += 1) {
      StatusActions.subscribeCamera(camera);
      SoftTriggerActions.subscribeToTriggerUpdates(trigger);
    }
  }

  end(first);
  expect(StatusStore.getCameraSubscriptions().map(({ item }) => item.server.name)).toEqual(left);
  expect(SoftTriggerStore.getTriggerSubscriptions().map(({ trigger }) => trigger.server.name)).toEqual(left);
  // A trigger that is gone adds an empty list, so that just the names of those still found remain.
  expect(
    servers.flatMap((server) => SoftTriggerStore.getTriggerById(server, '7')?.server.name ?? []),
  ).toEqual(left);
});
