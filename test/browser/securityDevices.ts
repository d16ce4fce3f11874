/*
 * Connects the running test to a demo depot and lets it reach the depot's doors, gates and alarms
 * by name. State is shared through SecurityIntegrationsStore: `startSecurityDevices` has to be
 * awaited first, since the lookups by name read that store and throw where nothing matches.
 * Actions go out through SecurityIntegrationsActions, and `listToldSensors` reads their effect at
 * the other end, from the requests that the demo has received.
 */
import { expect, onTestFinished } from 'vitest';
import { deviceIds, sensorIds } from '../../demo/site/depot/securityDevices';
import type { DemoOptions } from '../../demo/steering';
import * as KZWEB2 from '../../www/scripts/api-v2';
import SecurityIntegrationsActions from '../../www/scripts/ovra.app.bundle/actions/SecurityIntegrationsActions';
import ServerActions from '../../www/scripts/ovra.app.bundle/actions/ServerActions';
import ServiceActions from '../../www/scripts/ovra.app.bundle/actions/ServiceActions';
import SecurityIntegrationsStore from '../../www/scripts/ovra.app.bundle/stores/SecurityIntegrationsStore';
import { Permission } from '../../www/scripts/ovra.app.bundle/types/Permission';
import { ServerLoginTypes } from '../../www/scripts/ovra.app.bundle/types/ServerLoginTypes';
import { SecurityIntegrationActionManager } from '../../www/scripts/ovra.app.bundle/utils/managers/SecurityIntegrationActionManager';
import { addService } from './addService';
import { type Demo, startDemo } from './demo';

/**
 * The depot for the running test, connected, with its doors, gates and alarms in the store, and with what sends actions
 * to them.
 */
export async function startSecurityDevices(options: DemoOptions = {}) {
  const demo = await startDemo(options);
  const service = addService(demo.url);
  service.ignoreXss = true;
  const depot = new KZWEB2.Server(service, 'Harbour Depot', '2', false);
  // The user group is built by hand with a single permission, for live cameras, so whatever a test
  // does with the devices happens under that right alone.
  const permissions = new KZWEB2.UserGroupPermissions([Permission.live.cameras]);
  depot.setUserGroup(new KZWEB2.UserGroup('', 0, permissions));
  ServiceActions.fetchServersSuccess(service, [depot]);
  ServerActions.enableServer(depot);
  ServerActions.performLoginSuccess(depot, ServerLoginTypes.none);
  const manager = new SecurityIntegrationActionManager();
  onTestFinished(() => manager.cleanup());

  SecurityIntegrationsActions.fetchDevices(depot);
  // `fetchDevices` gives nothing to wait for, so the store is polled until it holds as many
  // sensors as `sensorIds` has names. Without this, a `getSensor` right after the start could
  // throw.
  await expect.poll(SecurityIntegrationsStore.getAllSensors).toHaveLength(Object.keys(sensorIds).length);
  return { demo, service, depot };
}

/** A sensor of the depot as the store holds it now. */
export function getSensor(name: keyof typeof sensorIds) {
  // Both ids are turned into text before they are compared, so 7 and '7' would match.
  const sensor = SecurityIntegrationsStore.getAllSensors().find(({ id }) => `${id}` === `${sensorIds[name]}`);
  if (!sensor) throw new Error(`There is no ${name}.`);
  return sensor;
}

/**
 * Looks the device up anew at each call, so `logInToDevice` hands over the object that the store
 * holds at that moment. An unknown id throws here instead of passing `undefined` on.
 */
export const getDevice = (name: keyof typeof deviceIds) => {
  const device = SecurityIntegrationsStore.getAllDevices().find(({ id }) => `${id}` === `${deviceIds[name]}`);
  if (!device) throw new Error(`There is no ${name}.`);
  return device;
};

/** Logs in to a device as whoever answers the dialog does. */
export const logInToDevice = (
  name: keyof typeof deviceIds,
  username: string,
  password: string,
  saveCredentials = false,
) =>
  SecurityIntegrationsActions.performDeviceLogin({
    device: getDevice(name),
    credentials: new KZWEB2.SecurityIntegrationsDeviceCredsTraditional(username, password),
    expiration: new Date(Date.now() + 3_600_000),
    saveCredentials,
    sessionOnly: false,
  });

/** The sensors that were told to do something, also in vain. A horn is told last, and whatever left before has arrived by then. */
export async function listToldSensors(demo: Demo): Promise<string[]> {
  const horn = getSensor('yardHorn');
  const { activate } = KZWEB2.securityIntegrationsSensorAction;
  SecurityIntegrationsActions.performSensorAction({ sensor: horn, action: activate });
  const { activated } = KZWEB2.securityIntegrationsSensorState;
  // The wait ends when the store shows the horn as activated. Only then are the requests read;
  // read earlier, the list could lack actions still on their way.
  await expect.poll(() => getSensor('yardHorn').status).toContain(activated);
  const requests = await demo.requests(KZWEB2.urls.securityIntegrationsDeviceSensors);
  // Only POST requests count, as those that tell a sensor something. A sensor told twice is listed
  // twice, in the order of the requests, and one without a `sensor` field gives ''. All requests
  // to the horn are dropped, also those of the test itself: gate, horn, gate, horn gives gate,
  // gate.
  return requests
    .filter(({ method }) => method === 'POST')
    .map(({ form }) => new Map(form).get('sensor') ?? '')
    .filter((id) => id !== `${horn.id}`);
}
