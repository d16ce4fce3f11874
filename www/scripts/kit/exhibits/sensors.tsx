/*
 * Shows a row for each of several kinds of sensor, together with the actions that fit it. The
 * sensors are built while the module loads, on one server with two devices, of which one has lost
 * its connection. When the exhibit mounts, useSite enters service, server and sensors into the
 * store by the actions for successful answers, then keeps reporting their state at an interval.
 * The rows get the same sensor objects directly, as props.
 */
import { useEffect } from 'react';
import * as KZWEB2 from '../../api-v2';
import SecurityIntegrationsActions from '../../ovra.app.bundle/actions/SecurityIntegrationsActions';
import ServerActions from '../../ovra.app.bundle/actions/ServerActions';
import ServiceActions from '../../ovra.app.bundle/actions/ServiceActions';
import { PartitionActions } from '../../ovra.app.bundle/common/integrations/PartitionActions';
import { SensorActions } from '../../ovra.app.bundle/common/integrations/SensorActions';
import { ZoneActions } from '../../ovra.app.bundle/common/integrations/ZoneActions';
import { askForState, stateKeys } from '../../ovra.app.bundle/libs/stateReports';
import { UxConstants } from '../../ovra.app.bundle/libs/UxConstants';
import { SensorRow } from '../../ovra.app.bundle/pages/details/SensorRow';
import { createService } from '../../ovra.app.bundle/stores/service/createService';
import { ServerLoginTypes } from '../../ovra.app.bundle/types/ServerLoginTypes';
import { AwkwardSamples } from '../AwkwardSamples';
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

const types = KZWEB2.securityIntegrationsSensorType;
const states = KZWEB2.securityIntegrationsSensorState;
const actions = KZWEB2.securityIntegrationsSensorAction;
const { connectionSuccessful, notConnected } = KZWEB2.securityIntegrationsDeviceConnectionStatus;

const site = createService({ slug: 'sensors', url: 'http://harbour.example/', protocol: 'http' });
const server = new KZWEB2.Server(site.service, 'Harbour Depot', '1', false);

/**
 * The constructor takes only the server and the id, so the other fields are assigned to the
 * finished object.
 */
const createDevice = (id: number, connectionStatus: number) =>
  Object.assign(new KZWEB2.SecurityIntegrationsDevice(server, id), {
    enabled: true,
    connectionStatus,
    authType: KZWEB2.securityIntegrationsAuthType.none,
  });
const device = createDevice(1, connectionSuccessful);
const lost = createDevice(2, notConnected);
const devices = [device, lost];

/**
 * Filled by create and read by useSite. Its length is the id of the next sensor, 0 for Main Gate
 * Lock and 1 for Side Gate Lock, so removing entries would make ids repeat.
 */
const sensors: Sensor[] = [];

/**
 * The type is given by its key: 'lock' becomes types.lock, and a misspelt key doesn't compile.
 * Fields are assigned after construction and can replace what the constructor set, as Car Park
 * Barrier does with its device. Object.assign returns its target, so the list and the caller hold
 * the same object.
 */
function create(name: string, type: keyof typeof types, fields: Partial<Sensor>): Sensor {
  const sensor = new KZWEB2.SecurityIntegrationsDeviceSensor(device, sensors.length, name, types[type]);
  sensors.push(Object.assign(sensor, fields));
  return sensor;
}

/**
 * The fields come last and replace whole lists: Side Gate Lock ends up with unlocked as its only
 * status, yet keeps the unlock action. The timestamp of Car Park Barrier lies 3,600,000
 * milliseconds, which is one hour, before the module was loaded.
 */
const createLock = (name: string, fields: Partial<Sensor> = {}) =>
  create(name, 'lock', { availableActions: [actions.unlock], status: [states.locked], ...fields });

/** By what each shows. */
const samples = {
  'Locked, with its timed unlock': createLock('Main Gate Lock'),
  'Open, which always calls for a look': createLock('Side Gate Lock', { status: [states.unlocked] }),
  'Out of reach, and so of another time': createLock('Car Park Barrier', {
    device: lost,
    statusTimestamp: new Date(Date.now() - 3_600_000),
  }),
  'An alarm that its words name': create('Front Door', 'door', { status: [states.doorForcedOpen] }),
  'An alarm that only its glyph names': create('Heat Sensor', 'input', {
    alarm: [KZWEB2.securityIntegrationsSensorAlarm.input],
    availableActions: [actions.inputUnsupervised],
  }),
  'A partition to be armed': create('Warehouse', 'partition', {
    status: [states.disarmed],
    availableActions: [actions.armStay, actions.armAway, actions.disarm],
  }),
  'A zone that is bypassed': create('Roller Door', 'zone', {
    status: [states.inputNotSupervised],
    availableActions: [actions.inputSupervised],
  }),
};

/** All that is shown counts as the present state for as long as somebody looks. Nobody is asked for anything. */
function useSite() {
  // Each step builds on the one before: the service, then its server, then the login to that
  // server, and the sensors at the end.
  useEffect(() => {
    ServiceActions.addService(site);
    ServiceActions.fetchServersSuccess(site.service, [server]);
    ServerActions.enableServer(server);
    ServerActions.performLoginSuccess(server, ServerLoginTypes.none);
    for (const each of devices) {
      // Compares by identity, which works because each sensor holds one of these two device
      // objects. Car Park Barrier therefore goes to the lost device, although create began with
      // the other one.
      const own = sensors.filter((sensor) => sensor.device === each);
      SecurityIntegrationsActions.fetchSensorsSuccess(each, own);
    }
    // Each round opens a new request and answers it on the spot, first for the device list and
    // then for the sensors of each device. The second argument is true for the lost device alone.
    const report = () => {
      const request = askForState();
      request.answer(stateKeys.devices(server));
      for (const each of devices) request.answer(stateKeys.sensors(each), each === lost);
    };
    // The interval waits before its first call, so the first report is made here.
    report();
    const timer = setInterval(report, UxConstants.interval.medium);
    // Ends the reports only; the service, the server and the sensors stay in the store.
    return () => clearInterval(timer);
  }, []);
}

const Row = ({ sensor }: { sensor: Sensor }) => (
  <SensorRow sensor={sensor} actions={<Actions sensor={sensor} />} />
);

/**
 * Partitions and zones have controls of their own. Any other type, here lock, door and input,
 * falls through to the general ones.
 */
function Actions({ sensor }: { sensor: Sensor }) {
  if (sensor.type === types.partition) return <PartitionActions partition={sensor} />;
  if (sensor.type === types.zone) return <ZoneActions zone={sensor} />;
  return <SensorActions sensor={sensor} />;
}

function Show() {
  // The effect inside runs after the first render, so the rows are rendered once before the site
  // has been entered into the store.
  useSite();
  return (
    <Samples title="State of a sensor, and what can be done with it">
      {Object.entries(samples).map(([name, sensor]) => (
        <Sample key={name} name={name}>
          <Row sensor={sensor} />
        </Sample>
      ))}
      <AwkwardSamples>{(name) => <Row sensor={createLock(name)} />}</AwkwardSamples>
    </Samples>
  );
}

export default { title: 'Doors and alarms', Show } satisfies Exhibit;
