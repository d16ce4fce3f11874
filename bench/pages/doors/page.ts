/** The whole application, which tells what its doors cost. */
import SecurityIntegrationsActions from '../../../www/scripts/ovra.app.bundle/actions/SecurityIntegrationsActions';
import { appFlux } from '../../../www/scripts/ovra.app.bundle/libs/appFlux';
import { startApp } from '../../../www/scripts/ovra.app.bundle/startApp';
import SecurityIntegrationsStore from '../../../www/scripts/ovra.app.bundle/stores/SecurityIntegrationsStore';
import StatusStore from '../../../www/scripts/ovra.app.bundle/stores/StatusStore';

/** Asks a device for its sensors, and waits until the answer has been drawn. */
async function fetchSensors(recorder: number, id: number): Promise<void> {
  const device = SecurityIntegrationsStore.getAllDevices().find(
    ({ id: listed, server }) => `${server.id}/${listed}` === `${recorder}/${id}`,
  );
  if (!device) throw new Error('There is no such device.');
  await new Promise<void>((resolve) => {
    const stop = appFlux.listenTo(SecurityIntegrationsActions.fetchSensorsSuccess, (answer) => {
      if (answer.device !== device) return;
      stop();
      resolve();
    });
    SecurityIntegrationsActions.fetchSensors(device, true);
  });
  await new Promise((resolve) => setTimeout(resolve, 0)); // React draws after the dispatch
}

let documents = 0;
const stringify: (value: unknown, ...rest: never[]) => string = JSON.stringify;
Object.assign(JSON, {
  stringify(value: unknown, ...rest: never[]) {
    documents += 1;
    return stringify(value, ...rest);
  },
});

/** How many texts for the storage were made, written or not. */
const countDocuments = () => documents;

/** How many kinds of states something has asked to be polled. */
const countSubscriptions = () => {
  const { deviceSubscriptions, sensorSubscriptions } = SecurityIntegrationsStore.getState();
  return [deviceSubscriptions, sensorSubscriptions, StatusStore.getState().triggerSubscriptions]
    .map((subscriptions) => Object.keys(subscriptions).length)
    .reduce((sum, count) => sum + count);
};

Object.assign(window, { fetchSensors, countDocuments, countSubscriptions });
await startApp(
  Object.assign(document.body.appendChild(document.createElement('div')), {
    style: 'position: fixed; inset: 0',
  }),
);
