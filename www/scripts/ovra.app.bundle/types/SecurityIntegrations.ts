import type * as KZWEB2 from '../../api-v2';
import type { DeviceCredentials } from '../../api-v2/events/deviceCalls';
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

/**
 * One that was sent and isn't over yet. It keeps its sensor busy, unless it is only `awaited`.
 *
 * `sent`: no answer has come yet. `shown`: none has come either, but the device shows by now what was asked of it.
 * `answered`: how the sensor stands since then isn't known yet. `awaited`: it was carried out, or may have been, and the
 * sensor doesn't show it yet.
 */
export type ActiveSensorAction = { request: SensorRequest } & (
  | {
      stage: 'sent';
      /** Whether the sensor stood that way before, so that its state tells nothing of the action. */
      isNothingNew: boolean;
    }
  | { stage: 'shown' }
  | {
      stage: 'answered';
      /** When the answer came, by `steadyNow`. */
      time: number;
      isRefused: boolean;
    }
  | { stage: 'awaited'; time: number }
);

/**
 * Why an action wasn't carried out, as far as anybody knows. `unsent`: it never left. `refused`: by the web service or the
 * device. `loggedOut`: the same, since the log-in to the device no longer holds. `unanswered`: it may have been carried
 * out.
 */
export type SensorActionFailure = 'unsent' | 'refused' | 'loggedOut' | 'unanswered';

/** How long a log-in to a device is kept: for 30 days, for this run, or not at all. */
export type KeptFor = { saveCredentials: boolean; sessionOnly: boolean };

/** A log-in that the user has asked for. Its credentials are never written down, nor shown. */
export type DeviceLogin = KeptFor & {
  device: KZWEB2.SecurityIntegrationsDevice;
  credentials: DeviceCredentials;
  /** Until when it is to hold. */
  expiration: Date;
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
