import { Locale } from '@brinmoor/localization';
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { nextAction } from '../../../../../test/browser/nextAction';
import { render } from '../../../../../test/browser/render';
import { getSensor, startSecurityDevices } from '../../../../../test/browser/securityDevices';
import * as KZWEB2 from '../../../api-v2';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import { getStatusText, getStatusTone } from './getStatusText';
import { PartitionActions } from './PartitionActions';
import { SecurityIntegrationIcon } from './SecurityIntegrationIcon';
import { SensorActions } from './SensorActions';
import { StateText } from './StateText';

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

const states = KZWEB2.securityIntegrationsSensorState;
const button = (name: string) => page.getByRole('button', { name, exact: true });
const state = () => page.getByTestId('state');

function Row({ sensor }: { sensor: Sensor }) {
  const isPartition = sensor.type === KZWEB2.securityIntegrationsSensorType.partition;
  return (
    <>
      <SecurityIntegrationIcon sensor={sensor} />
      <p data-testid="state">
        <StateText item={sensor} />
      </p>
      {isPartition ? <PartitionActions partition={sensor} /> : <SensorActions sensor={sensor} />}
    </>
  );
}

test('a gate is unlocked for ten minutes by keyboard, and its button keeps the focus for the way back', async () => {
  const { demo } = await startSecurityDevices();
  render(<Row sensor={getSensor('mainGateLock')} />);
  await expect.element(state()).toHaveTextContent('Locked');
  await expect.element(button('Unlock, Main Gate Lock')).not.toHaveAttribute('aria-disabled');
  await userEvent.keyboard('{Tab}{Tab}{Enter}{End}');
  const tenMinutes = page.getByRole('menuitem', { name: '10 Minutes, Main Gate Lock' });
  await expect.element(tenMinutes).toHaveFocus();
  await expect.element(tenMinutes).not.toHaveAttribute('aria-disabled');
  await userEvent.keyboard('{Enter}');
  await expect.element(state()).toHaveTextContent('Unlocked');

  button('Lock, Main Gate Lock').element().focus();
  await expect.element(button('Lock, Main Gate Lock')).not.toHaveAttribute('aria-disabled');
  await userEvent.keyboard('{Enter}');
  await expect.element(state()).toHaveTextContent(/^Locked$/);
  await expect.element(button('Unlock, Main Gate Lock')).toHaveFocus();
  const sent = (await demo.sensorActions()).map(({ action, timeout }) => [action, timeout]);
  const { unlock, lock } = KZWEB2.securityIntegrationsSensorAction;
  expect(sent).toEqual([
    [unlock, 600],
    [lock, 0],
  ]);
});

test('an open menu closes when what it offers is gone', async () => {
  const { demo, depot } = await startSecurityDevices();
  const set = async (sensor: 'warehouse' | 'mainGateLock', ...status: number[]) => {
    const { device, id } = getSensor(sensor);
    await demo.setSensor(depot.id, device.id, id, { status });
    SecurityIntegrationsActions.fetchSensors(device);
  };
  const { redraw } = render(<Row sensor={getSensor('warehouse')} />);
  await button('Actions, Warehouse').click();
  await expect.element(page.getByRole('menuitem', { name: 'Arm (Stay), Warehouse' })).toBeVisible();
  await set('warehouse', states.armed, states.partitionArmedAway);
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
  await expect.element(button('Disarm, Warehouse')).toBeVisible();
  await set('warehouse', states.disarmed, states.partitionNotReady);
  await expect.element(page.getByRole('button')).not.toBeInTheDocument();

  redraw(<Row sensor={getSensor('mainGateLock')} />);
  await button('Temporarily Unlock, Main Gate Lock').click();
  await expect.element(page.getByRole('menu')).toBeVisible();
  await set('mainGateLock', states.unlocked);
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
});

test('a state says how old it is once its device is out of reach, and goes on being as old', async () => {
  const { demo, depot } = await startSecurityDevices();
  render(<Row sensor={getSensor('mainGateLock')} />);
  await expect.element(state()).toHaveTextContent(/^Locked$/);
  const { device } = getSensor('mainGateLock');
  await demo.setDevice(depot.id, device.id, { connection: 'notConnected' });
  SecurityIntegrationsActions.fetchDevices(depot);
  await expect.element(state()).toHaveTextContent(/^Locked \(as of \d+:\d\d:\d\d [AP]M\)$/);
  const { textContent } = state().element();
  const second = new Date().getSeconds();
  await expect.poll(() => new Date().getSeconds()).not.toBe(second);
  const isAnswered = nextAction(SecurityIntegrationsActions.fetchSensorsSuccess);
  SecurityIntegrationsActions.fetchSensors(device);
  await isAnswered;
  expect(state().element().textContent).toBe(textContent);
});

test('a state says how old it is also where it reads like another one, whose age says nothing', async () => {
  const texts = ['Deactivated', 'Disabled', 'Unknown'].map((text) => [text, 'Aus'] as const);
  KZ.setLocale(new Locale('de', [{ texts: new Map(texts) }]));
  onTestFinished(() => KZ.setLocale(undefined));
  const { demo, depot } = await startSecurityDevices();
  const horn = getSensor('yardHorn');
  await expect.poll(() => [getStatusText(horn), getStatusTone(horn)]).toEqual(['Aus', 'normal']);
  await demo.setDevice(depot.id, horn.device.id, { connection: 'notConnected' });
  SecurityIntegrationsActions.fetchDevices(depot);
  await expect.poll(() => getStatusText(horn)).toMatch(/^Aus \(as of /);
});

test('nothing calls a gate safe whose lock is open, or may be by now', async () => {
  const { demo, depot } = await startSecurityDevices();
  const lock = getSensor('mainGateLock');
  const gate = getSensor('mainGate');
  render(<Row sensor={gate} />);
  await expect.poll(() => [getStatusTone(lock), getStatusTone(gate)]).toEqual(['normal', 'normal']);

  // The device takes its time.
  const actions = { path: 'securityintegrations.web/sensors', method: 'POST' };
  await demo.answer(actions, { body: { success: true, actionSuccessful: true } });
  SecurityIntegrationsActions.performSensorAction({
    sensor: lock,
    action: KZWEB2.securityIntegrationsSensorAction.unlock,
  });
  await expect.poll(() => [getStatusTone(lock), getStatusTone(gate)]).toEqual(['unknown', 'unknown']);
  await expect.poll(() => SecurityIntegrationsStore.isSensorBusy(lock)).toBe(false);
  expect([getStatusTone(lock), getStatusTone(gate)]).toEqual(['unknown', 'unknown']);

  await demo.setSensor(depot.id, lock.device.id, lock.id, { status: [states.unlocked] });
  SecurityIntegrationsActions.fetchDevices(depot);
  await expect.element(state().getByRole('img', { name: 'Unlocked' })).toBeVisible();
  await expect.poll(() => [getStatusTone(lock), getStatusTone(gate)]).toEqual(['alerted', 'alerted']);
});
