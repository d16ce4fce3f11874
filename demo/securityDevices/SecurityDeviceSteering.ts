import type { securityIntegrationsDeviceConnectionStatus } from '../../www/scripts/api-v2/head/securityIntegrationsTypes';
import type { Id } from '../Id';

/** What was done to a sensor of a security device, for so many seconds, and when, in milliseconds since 1970. */
export type SensorAction = {
  recorder: number;
  device: number;
  sensor: number;
  /** One of `securityIntegrationsSensorAction`. */
  action: number;
  timeout: number;
  time: number;
};

/** All states and all alarms that a sensor reports, as values of `securityIntegrationsSensorState` and `…Alarm`. */
export type SensorStates = { status: readonly number[]; alarm: readonly number[] };

/** How a recorder's connection to a device stands, such as `authenticating`. */
export type DeviceConnection = keyof typeof securityIntegrationsDeviceConnectionStatus;

/** Doors, burglar alarms and other security devices. */
export type SecurityDeviceSteering = {
  /** Every action that a security device has carried out, oldest first. */
  sensorActions(): SensorAction[];
  getSensor(recorder: Id, device: Id, sensor: Id): SensorStates;
  /** From now on, a sensor reports these states or alarms, until something else happens to it. */
  setSensor(recorder: Id, device: Id, sensor: Id, states: Partial<SensorStates>): void;
  /**
   * Has the recorder report another connection to a device, or takes the device from its list, and undoes either. After
   * `lastCommandFailed` it carries out the next command as ever.
   */
  setDevice(recorder: Id, device: Id, state: { connection?: DeviceConnection; isListed?: boolean }): void;
  /** Ends every log-in to a security device, whose tokens then are invalid. */
  endDeviceLogin(recorder: Id, device: Id): void;
};
