/*
 * Runs the poll component and its store against a demo web service in the browser, on a site whose
 * recorders have security devices. The first two cases mount rows that subscribe to sensors, move
 * the clock on by an interval and read from the demo which lists were asked for. The others call
 * the fetch actions directly, bend, hold or thin out an answer, and look at what the store then
 * holds and counts as lost. Waiting is done with expect.poll throughout, since answers arrive in
 * their own time.
 */
import { hurry } from '@brinmoor/chain';
import { expect, onTestFinished, test, vi } from 'vitest';
import { calmDown, nextTurn } from '../../../../test/browser/connectedSite';
import { render } from '../../../../test/browser/render';
import { getDevice, getSensor, startSecurityDevices } from '../../../../test/browser/securityDevices';
import { stopPolls } from '../../../../test/browser/stopPolls';
import * as KZWEB2 from '../../api-v2';
import SecurityIntegrationsActions from '../actions/SecurityIntegrationsActions';
import { useUpdates } from '../common/integrations/useUpdates';
import { isStateLost, stateKeys } from '../libs/stateReports';
import { UxConstants } from '../libs/UxConstants';
import { getOldStateTime } from '../stores/aggregators/SecurityIntegrations';
import SecurityIntegrationsStore from '../stores/SecurityIntegrationsStore';
import { SecurityIntegrationsPoll } from './SecurityIntegrationsPoll';

const { securityIntegrationsDeviceSensors: sensorList, securityIntegrationDevices: deviceList } = KZWEB2.urls;

/**
 * Stands for whatever shows a sensor on a page: it subscribes through useUpdates while it is
 * mounted, and unmounting it gives the subscription back.
 */
const Row = ({ sensor }: { sensor: KZWEB2.SecurityIntegrationsDeviceSensor }) => {
  useUpdates([sensor]);
  return null;
};

/**
 * Passes one interval before it returns, so a test begins with an emptied request log and the
 * clock already moved on.
 */
async function startPolling() {
  const { demo, depot } = await startSecurityDevices();
  stopPolls();
  render(<SecurityIntegrationsPoll />);

  // The order matters: first everything under way settles, then the log is emptied, then the clock
  // moves. So what getRequests finds afterwards belongs to the new interval.
  const passInterval = async () => {
    await calmDown(); // no list is asked for while its last answer is still to come
    await demo.forgetRequests();
    vi.advanceTimersByTime(UxConstants.interval.medium);
  };
  /** Which lists were asked for in this interval: those of recorders, and those of devices by their ids. */
  const getRequests = async () => {
    const requests = await demo.requests();
    // A request with "device=3" in its query becomes '3', one without that parameter becomes
    // 'devices'. Duplicates are kept, so a device asked twice would fail the comparison; sorting
    // makes the order of arrival irrelevant.
    return requests
      .filter(({ path }) => path === sensorList || path === deviceList)
      .map(({ query }) => new URLSearchParams(query).get('device') ?? 'devices')
      .sort();
  };
  await passInterval();
  return { demo, depot, getRequests, passInterval };
}

test('each device is asked once in each interval, and only while something of it is shown', async () => {
  const { getRequests, passInterval } = await startPolling();
  // Three sensors of two devices: frontDoor belongs to device 1, the other two to device 3. Hence
  // three rows lead to two sensor lists, plus one device list.
  const rows = (['mainGate', 'dockDoor2', 'frontDoor'] as const).map((name) =>
    render(<Row sensor={getSensor(name)} />),
  );
  await expect.poll(getRequests).toEqual(['1', '3', 'devices']);
  await passInterval();
  await expect.poll(getRequests).toEqual(['1', '3', 'devices']);

  rows[2]?.unmount();
  // Gives the end of the subscription time to reach the poll before the clock moves; otherwise
  // device 1 could still be asked.
  await nextTurn();
  await passInterval();
  await expect.poll(getRequests).toEqual(['3', 'devices']);

  // Mounting and unmounting must balance. If one of 200 visits left a subscription behind, its key
  // would stay in the store and the device would be polled for good.
  for (let visit = 0; visit < 200; visit++) render(<Row sensor={getSensor('frontDoor')} />).unmount();
  rows[0]?.unmount();
  rows[1]?.unmount();
  const getSubscriptions = () => {
    const { deviceSubscriptions, sensorSubscriptions } = SecurityIntegrationsStore.getState();
    return { ...deviceSubscriptions, ...sensorSubscriptions };
  };
  await expect.poll(getSubscriptions).toEqual({});
  // What the last visit has asked for may arrive only now.
  const passFurtherInterval = async () => {
    await passInterval();
    await nextTurn();
    return getRequests();
  };
  // Each attempt passes an interval of its own, so a late request spoils one attempt and not the
  // test.
  await expect.poll(passFurtherInterval).toEqual([]);
});

test('a device that goes takes its sensors along, and returns with them', async () => {
  const { demo, depot, getRequests, passInterval } = await startPolling();
  const gate = getSensor('mainGate');
  // The count before the device goes is the measure for its complete return.
  const { length } = SecurityIntegrationsStore.getAllSensors();
  render(<Row sensor={gate} />);
  await expect.poll(getRequests).toEqual(['3', 'devices']);

  await demo.setDevice(depot.id, gate.device.id, { isListed: false });
  // The store learns of the missing device from the next device list, so every attempt has to let
  // an interval pass first.
  const listDevices = async () => {
    await passInterval();
    return SecurityIntegrationsStore.getAllDevices();
  };
  await expect.poll(listDevices).toHaveLength(3);
  expect(SecurityIntegrationsStore.getAllSensors()).not.toContain(gate);

  await demo.setDevice(depot.id, gate.device.id, { isListed: true });
  // The row is still mounted, so the device's key has stayed subscribed all along. While the store
  // has no such device pollSensors does nothing, and it asks again once the device is listed.
  await passInterval();
  await expect.poll(SecurityIntegrationsStore.getAllSensors).toHaveLength(length);
});

test('what a device tells no longer is looked for until it is back, though no page shows it', async () => {
  const { demo } = await startSecurityDevices();
  render(<SecurityIntegrationsPoll />);
  const { length } = SecurityIntegrationsStore.getAllSensors();
  const device = getDevice('burglarAlarm');
  // The answer is a success with an empty list, so the device claims to have no sensors at all;
  // that is not a failed request.
  await demo.answer(sensorList, { body: { success: true, sensors: [] } });
  SecurityIntegrationsActions.fetchSensors(device);
  await expect.poll(() => isStateLost(stateKeys.sensors(device))).toBe(true);
  expect(SecurityIntegrationsStore.getAllSensors()).toHaveLength(length); // the first time, that is a claim

  const countLater = () => {
    hurry();
    return SecurityIntegrationsStore.getAllSensors().length;
  };
  // Nothing counts as gone before 20 seconds have passed.
  await expect.poll(countLater).toBeLessThan(length);
  await demo.release(sensorList);
  // No Row is mounted in this test, so no sensor list is polled for the screen. The repeated
  // questions come from the watch that the component keeps for every listed device.
  await expect.poll(countLater).toBe(length);
});

test('of a door that its device leaves out nobody knows how it stands, but of all the others', async () => {
  await startSecurityDevices();
  const [device, door] = [getDevice('yardGates'), getSensor('mainGate')];
  // Of the sensors of this device, those that have a time for an old state, which means that their
  // present state isn't known.
  const getUnknown = () => {
    const sensors = SecurityIntegrationsStore.getAllSensors().filter(
      (sensor) => sensor.device.id === device.id,
    );
    return sensors.filter((sensor) => getOldStateTime(sensor) !== undefined);
  };
  await expect.poll(getUnknown).toEqual([]);

  // Bound before the spy takes its place: calling device.getSensors inside the mock would call the
  // mock again without end.
  const getSensors = device.getSensors.bind(device);
  // Passes on the real answer without the one door. The ids are compared as text, so a number and
  // a string with the same digits match; an answer without a list counts as an empty one here.
  const ask = vi.spyOn(device, 'getSensors').mockImplementation((callback) =>
    getSensors((status, sensors = []) =>
      callback(
        status,
        sensors.filter(({ id }) => `${id}` !== `${door.id}`),
      ),
    ),
  );
  SecurityIntegrationsActions.fetchSensors(device, true);
  await expect.poll(getUnknown).toEqual([door]);
  // With the real method back, the next list names the door again, and that alone must clear its
  // mark.
  ask.mockRestore();
  SecurityIntegrationsActions.fetchSensors(device, true);
  await expect.poll(getUnknown).toEqual([]);
});

test('a reply wakes nobody that tells nothing new', async () => {
  const { demo, depot } = await startSecurityDevices();
  const onChange = vi.fn();
  // listen returns the function that ends it, which is run when the test is over.
  onTestFinished(SecurityIntegrationsStore.listen(onChange));
  const device = getDevice('yardGates');
  const ask = async () => {
    const before = (await demo.requests(sensorList)).length;
    SecurityIntegrationsActions.fetchDevices(depot, true);
    SecurityIntegrationsActions.fetchSensors(device);
    // Without this wait the next one could succeed at once, as all earlier requests have ended
    // already.
    await expect.poll(async () => (await demo.requests(sensorList)).length).toBeGreaterThan(before);
    await expect.poll(async () => (await demo.requests()).every(({ endedAt }) => endedAt)).toBe(true);
    await nextTurn();
  };
  await ask();
  expect(onChange).not.toHaveBeenCalled();

  await demo.setSensor(depot.id, device.id, getSensor('mainGate').id, { alarm: [1] });
  await ask();
  // Both lists were fetched, yet one call is expected: the device list has brought nothing new,
  // the sensor list one alarm.
  await expect.poll(() => onChange.mock.calls.length).toBe(1);
  expect(getSensor('mainGate').alarm).toEqual([1]);
});

test('a list that was overtaken by a newer one, or has none, leaves the doors as they are', async () => {
  const { demo, depot } = await startSecurityDevices();
  const device = getDevice('yardGates');
  const gate = getSensor('mainGate');
  const lists = { path: sensorList, method: 'GET' };
  const countAnswers = async () => (await demo.requests(sensorList)).filter(({ endedAt }) => endedAt).length;
  const answered = await countAnswers();
  // Holds back the answer to the first request, so that the second one, sent later, is answered
  // before it.
  await demo.seizeOne(lists);
  SecurityIntegrationsActions.fetchSensors(device, true);
  await expect.poll(async () => (await demo.requests(sensorList)).length).toBe(answered + 1);

  await demo.setSensor(depot.id, device.id, gate.id, { alarm: [1] });
  SecurityIntegrationsActions.fetchSensors(device, true);
  // The same sensor object is updated in place, so the reference taken at the start shows the new
  // alarm.
  await expect.poll(() => gate.alarm).toEqual([1]);
  await demo.releaseOne(lists);
  // Waits until the overtaken answer has ended as well; otherwise the check below could run before
  // it had a chance to do harm.
  await expect.poll(countAnswers).toBe(answered + 2);

  // A success without a sensors field is no list. It counts as a lost state, unlike an empty list,
  // and the alarm from the last good answer stays.
  await demo.answer(lists, { body: { success: true } });
  SecurityIntegrationsActions.fetchSensors(device, true);
  await expect.poll(() => isStateLost(stateKeys.sensors(device))).toBe(true);
  expect(getSensor('mainGate').alarm).toEqual([1]);
});
