import type * as KZWEB2 from '../../api-v2';
import type { ItemId } from '../../api-v2/ItemId';

/** What the user wants of a sensor; `action` is one of `KZWEB2.securityIntegrationsSensorAction`. */
export type SensorRequest = {
  sensor: KZWEB2.SecurityIntegrationsDeviceSensor;
  action: number;
  /** In seconds, 0 for an action without an end; the sensor's own when it isn't given. */
  duration?: number;
};

/** One that waits for the log-in to its device. */
export type PendingSecurityIntegrationsSensorAction = SensorRequest;

/** One that is on its way. */
export type ActiveSensorAction = SensorRequest & {
  /** When it was sent, in milliseconds since 1970. */
  time: number;
};

/** A log-in to a device that the user chose to keep. The password isn't in it. */
export type SecurityIntegrationsDeviceCredentials = {
  serverKey: string;
  deviceId: ItemId;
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
