import type * as KZWEB2 from '../../api-v2';
import type { DeviceCredentials } from '../../api-v2/events/deviceCalls';
import type { ItemId } from '../../api-v2/ItemId';
import type { TapFailure } from './Tap';

/** What the user wants of a sensor; `action` is one of `KZWEB2.securityIntegrationsSensorAction`. */
export type SensorRequest = {
  sensor: KZWEB2.SecurityIntegrationsDeviceSensor;
  action: number;
  /** In seconds, 0 for an action without an end; the sensor's own when it isn't given. */
  duration?: number;
};

/** What came of an action whose effect isn't known yet. Until a list tells how the sensor stands since then, that is busy. */
export type AnsweredAction = {
  action: number;
  /** When the answer came, by `steadyNow`. */
  time: number;
  isRefused: boolean;
  /** Whether the sensor didn't show it in a list that was asked for since. */
  isOverdue?: boolean;
};

/** `loggedOut`: it was refused, since the log-in to the device no longer holds. */
export type SensorActionFailure = TapFailure | 'loggedOut';

/** How long a log-in to a device is kept: for 30 days, for this run, or not at all. */
export type KeptFor = { saveCredentials: boolean; sessionOnly: boolean };

/** A log-in that the user has asked for. Its credentials are never written down, nor shown. */
export type DeviceLogin = KeptFor & {
  device: KZWEB2.SecurityIntegrationsDevice;
  credentials: DeviceCredentials;
  /** Until when it is to hold; as the web service likes, when it isn't given. */
  expiration?: Date | undefined;
};

/** What the web service has granted. */
export type GrantedLogin = {
  token: string;
  tokenExpiration: Date | null;
  /** The sensors on which it may act. */
  sensorIds: readonly ItemId[];
};

/** A log-in to a device that the user chose to keep. The password isn't in it. */
export type SecurityIntegrationsDeviceCredentials = {
  serverKey: string;
  deviceId: ItemId;
  /** Who was logged in to the recorder then: nobody else may use it. Missing where an earlier version hasn't noted that. */
  user?: string;
  /** Empty for an access code. */
  username: string;
  /** For 30 days, or else for this run alone. */
  saveToDisk: boolean;
  token: string;
  /** In milliseconds since 1970. */
  tokenExpiration: number;
  /** The sensors on which it may act. */
  sensorIds: readonly ItemId[];
};
