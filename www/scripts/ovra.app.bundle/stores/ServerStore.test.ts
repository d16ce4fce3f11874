import { beforeEach, expect, test } from 'vitest';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import ServerStore from './ServerStore';

const KNOWN = {
  serverKey: 'k3/1/',
  enabled: true,
  loginType: 3,
  credentials: { username: 'operator', password: 'open sesame' },
};

beforeEach(() => ApplicationActions.resetAllData());

test('a phone keeps log-ins, and a desktop browser does not: others may sit down at it', () => {
  ServerActions.loadStorageData({ servers: [KNOWN] });
  expect(ServerStore.toStorageData()).toEqual({ servers: [{ serverKey: 'k3/1/', enabled: true }] });
  startFakePhone();
  expect(ServerStore.toStorageData()).toEqual({ servers: [KNOWN] });
});

test('a recorder alone is in use at once, and what the user has decided stays', () => {
  const service = new KZWEB2.Service('http://gate.example');
  service.slug = 'k3';
  const [first, second] = ['1', '2'].map((id) => new KZWEB2.Server(service, `Recorder ${id}`, id, false));
  if (!first || !second) throw new Error('There are two recorders.');

  ServiceActions.fetchServersSuccess(service, [first]);
  ServiceActions.fetchServersSuccess(service, [first, second]);
  expect(ServerStore.getServers()).toEqual([first, second]);
  expect(ServerStore.getEnabledServers()).toEqual([first]);

  ServerActions.disableServer(first);
  ServiceActions.fetchServersSuccess(service, [first]);
  expect(ServerStore.getEnabledServers()).toEqual([]);
});
