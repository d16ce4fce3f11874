import {
  securityIntegrationsSensorAction as actions,
  securityIntegrationsDeviceConnectionStatus as connection,
  securityIntegrationsSensorState as states,
  securityIntegrationsSensorType as types,
} from '../../www/scripts/api-v2/head/securityIntegrationsTypes';

/** An access-control or intrusion panel that a recorder is connected to. */
export type SecurityDevice = {
  id: number;
  name: string;
  host: string;
  port: number;
  /** Its maker. */
  type: string;
  enabled: boolean;
  connectionStatus: number;
  firmware: string;
  serial: string;
  /** By which the recorder itself logs in. */
  user: string;
  auth: number;
  /** Nobody has any on a device that needs no log-in. */
  users: DeviceUser[];
  sensors: Sensor[];
  /** The recorder has lost it, until it is set up anew. */
  isRemoved?: boolean;
};

/** A password goes with a name. An access code is enough by itself: the name only tells whose it is. */
export type DeviceUser = {
  name: string;
  secret: string;
  /** The ids of the sensors on which the user may act; all of them unless told otherwise. */
  sensors?: readonly number[];
};

/** A door, a lock, a zone and whatever else a device knows the state of. Its members are those that clients get. */
export type Sensor = {
  sensorId: number;
  name: string;
  type: number;
  direction: number;
  availableActions: readonly number[];
  /** What it contains, as a door contains its lock. */
  inputs: readonly number[];
  /** Seconds, as is `maxActionTimeout`. */
  defaultActionTimeout: number;
  maxActionTimeout: number;
  status: readonly number[];
  alarm: readonly number[];
  statusMessage: string;
  persistedStatus: readonly SensorRecord[];
};

export type SensorRecord = {
  status: readonly number[];
  statusTimestamp: string;
  statusMessage: string;
  /** Seconds that a delay lasts. */
  statusDuration?: number;
};

const supervision = {
  availableActions: [actions.inputSupervised, actions.inputUnsupervised],
  status: [states.inputSupervised],
};

/** What the sensors of a kind can do, and how they stand while nothing happens. */
const kinds: Readonly<Record<Exclude<keyof typeof types, 'none'>, Partial<Sensor>>> = {
  door: {},
  lock: { availableActions: [actions.lock, actions.unlock], status: [states.locked] },
  reader: { availableActions: [actions.enableReader, actions.disableReader], status: [states.readerEnabled] },
  rex: supervision,
  relay: { availableActions: [actions.activate, actions.deactivate], status: [states.deactivated] },
  input: supervision,
  partition: {
    availableActions: [actions.armAway, actions.armStay, actions.armNoEntryDelay, actions.disarm],
    status: [states.disarmed],
  },
  zone: supervision,
};

export const sensor = (
  kind: keyof typeof kinds,
  sensorId: number,
  name: string,
  more: Partial<Sensor> = {},
): Sensor => ({
  sensorId,
  name,
  type: types[kind],
  direction: 0,
  availableActions: [],
  inputs: [],
  defaultActionTimeout: 0,
  maxActionTimeout: 3600,
  status: [],
  alarm: [],
  statusMessage: '',
  persistedStatus: [],
  ...kinds[kind],
  ...more,
});

/** A door that also takes part in intrusion. */
export const guarded = {
  availableActions: [actions.arm, actions.disarm],
  status: [states.disarmed],
} satisfies Partial<Sensor>;

export const securityDevice = (
  settings: Pick<SecurityDevice, 'id' | 'name' | 'auth'> & Partial<SecurityDevice>,
): SecurityDevice => ({
  host: `10.20.0.${60 + settings.id}`,
  port: 5000,
  type: 'Acme',
  enabled: true,
  connectionStatus: connection.connectionSuccessful,
  firmware: '4.1.2',
  serial: `SD-${20_416 + settings.id}`,
  user: 'recorder',
  users: [],
  sensors: [],
  ...settings,
});
