/*
 * Runs the security device routes against a started service with the depot recorder, through
 * log-in, actions and sensor lists. `startDepot` gives each test its own service and a few
 * helpers, and the tests follow timed changes by polling the sensors' status. The order of the
 * polls matters, as each one waits for the next state of the same course of events.
 */
import { expect, test } from 'vitest';
import {
  securityIntegrationsSensorAction as actions,
  securityIntegrationsSensorState as states,
} from '../../www/scripts/api-v2/head/securityIntegrationsTypes';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { depot } from '../site/depot';
import { deviceIds, sensorIds } from '../site/depot/securityDevices';
import { startService } from '../testing/startService';

const s = depot().id;
const { doors, burglarAlarm, yardGates, oldBarrier } = deviceIds;
const ids = sensorIds;

const admin = { username: 'admin', password: 'harbour' };
const guard = { username: 'guard', password: 'gate' };

async function startDepot() {
  const { service, get, post } = await startService();
  const logIn = async (device: number, credentials: object) => {
    const { body } = await post('securityIntegrationsDeviceLogin', { s, device, ...credentials });
    return (body as { token: string }).token;
  };
  // Without options the token is empty and the timeout 0. An option that is given as undefined
  // falls back to these as well, which the table of refusals relies on.
  const act = async (device: number, sensor: number, action: number, { token = '', timeout = 0 } = {}) =>
    (await post('securityIntegrationsDeviceSensors', { s, device, sensor, action, timeout, token })).body;
  const listSensors = async (device: number) =>
    (await get('securityIntegrationsDeviceSensors', { s, device })).body as {
      sensors: { sensorId: number; status: number[]; persistedStatus: { statusMessage: string }[] }[];
    };
  // Reads the status from the service itself and not through the route, so polling adds no
  // requests to those that a test counts.
  const statusOf = (device: number, sensor: number) => service.getSensor(s, device, sensor).status;
  return { service, logIn, act, listSensors, statusOf };
}

test('a lock opens for as long as it is told, and somebody goes through its door with a card', async () => {
  const { service, logIn, act, listSensors, statusOf } = await startDepot();
  const token = await logIn(doors, guard);
  const unlock = { token, timeout: 2 };
  expect(await act(doors, ids.frontDoorLock, actions.unlock, unlock)).toMatchObject({
    actionSuccessful: true,
  });
  // The lock opens, the door opens, the lock closes after its two seconds, and the door closes.
  // Polling for these out of order could wait for a state that has already passed.
  await expect.poll(() => statusOf(doors, ids.frontDoorLock)).toEqual([states.unlocked]);
  await expect.poll(() => statusOf(doors, ids.frontDoor)).toEqual([states.doorOpen]);
  await expect.poll(() => statusOf(doors, ids.frontDoorLock)).toEqual([states.locked]);
  // A door that is no longer open has an empty status list, and no state of its own for being
  // closed.
  await expect.poll(() => statusOf(doors, ids.frontDoor)).toEqual([]);
  const { sensors } = await listSensors(doors);
  const reader = sensors.find(({ sensorId }) => sensorId === ids.frontDoorReader);
  expect(reader?.persistedStatus).toMatchObject([{ statusMessage: 'Card 40117' }]);
  // The lists must be equally long to match, so this also proves that the passage with the card
  // isn't recorded as a user's action.
  expect(service.sensorActions()).toMatchObject([{ recorder: s, device: doors, timeout: 2 }]);
}, 15_000);

// Each row breaks one condition of an action. Rows without `who` send no token: the gates and the
// barrier still get operation status 0, as their refusal has another reason, while the front door
// lock gets 1 for the lack of a log-in.
test.each([
  {
    what: 'an action that the sensor lacks',
    device: yardGates,
    sensor: ids.mainGateLock,
    action: actions.arm,
  },
  { what: 'too long an action', device: doors, sensor: ids.workshopLock, who: admin, timeout: 61 },
  { what: "a door that isn't the user's", device: doors, sensor: ids.serverRoomLock, who: guard },
  {
    what: 'a device out of reach',
    device: oldBarrier,
    sensor: ids.carParkBarrier,
    action: actions.activate,
  },
  { what: 'no log-in', device: doors, sensor: ids.frontDoorLock, operationStatus: 1 },
])(
  '$what is refused',
  async ({ device, sensor, action = actions.unlock, who, timeout, operationStatus = 0 }) => {
    const { service, logIn, act } = await startDepot();
    // Stays undefined without a user, and `act` then sends an empty token.
    const token = who && (await logIn(device, who));
    const refused = { success: true, actionSuccessful: false, operationStatus };
    expect(await act(device, sensor, action, { token, timeout })).toEqual(refused);
    // A refused action must not be recorded either.
    expect(service.sensorActions()).toEqual([]);
  },
);

test('an open zone keeps its partition from being ready, and sets off the alarm once that is armed', async () => {
  const { service, logIn, act, statusOf, listSensors } = await startDepot();
  const token = await logIn(burglarAlarm, { accessCode: '2468' });
  const partition = () => statusOf(burglarAlarm, ids.offices);
  const open = () => service.setSensor(s, burglarAlarm, ids.officeWindows, { status: [states.zoneOpen] });
  open();
  // Checked without polling: the partition has to follow its zone at once.
  expect(partition()).toContain(states.partitionNotReady);
  // Once the zone is no longer supervised, the partition is merely disarmed, which makes it ready
  // to be armed.
  await act(burglarAlarm, ids.officeWindows, actions.inputUnsupervised, { token });
  await expect.poll(partition).toEqual([states.disarmed]);

  await act(burglarAlarm, ids.offices, actions.armStay, { token });
  // Arming passes through a state of its own first. It has to be seen before the next poll, which
  // waits for the final one.
  await expect.poll(partition).toEqual([states.armed, states.preArm]);
  const armed = [states.armed, states.partitionArmedStay];
  await expect.poll(partition).toEqual(armed);
  open();
  expect(partition()).toEqual([...armed, states.intrusionAlarmed]);
  const { sensors } = await listSensors(burglarAlarm);
  // The defaults let a missing sensor fail at the expectation below instead of throwing here.
  const { persistedStatus = [] } = sensors.find(({ sensorId }) => sensorId === ids.offices) ?? {};
  expect(persistedStatus.at(-1)?.statusMessage).toBe('Office Windows'); // and no longer who has armed it
  await act(burglarAlarm, ids.offices, actions.disarm, { token });
  // The windows are still open, so the partition is disarmed but not ready, as it was at the
  // start.
  await expect.poll(partition).toEqual([states.disarmed, states.partitionNotReady]);
}, 20_000);

test('a seized answer tells how things were, and a lost one comes after the work is done', async () => {
  const { service, act, listSensors } = await startDepot();
  const path = urls.securityIntegrationsDeviceSensors;
  service.seizeOne({ path, method: 'GET', device: yardGates });
  const seized = listSensors(yardGates);
  // The request must have arrived before the gate is unlocked, or its answer could already tell of
  // the new state.
  await expect.poll(() => service.requests(path).length).toBe(1);

  // The client sees a 502, yet the gate is unlocked, as the next poll shows.
  service.answer({ path, method: 'POST' }, { status: 502, isCarriedOut: true });
  await act(yardGates, ids.sideGateLock, actions.unlock);
  const statusIn = ({ sensors }: Awaited<typeof seized>) =>
    sensors.find(({ sensorId }) => sensorId === ids.sideGateLock)?.status;
  await expect.poll(async () => statusIn(await listSensors(yardGates))).toEqual([states.unlocked]);
  service.releaseOne({ path });
  // The seized answer still says locked, although it is released after the unlocking: it holds the
  // state from when it was made.
  expect(statusIn(await seized)).toEqual([states.locked]);
});
