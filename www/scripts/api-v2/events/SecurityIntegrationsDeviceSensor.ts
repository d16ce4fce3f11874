import {
  securityIntegrationsSensorDirection,
  securityIntegrationsSensorType,
} from '../head/securityIntegrationsTypes';
import type { ItemId } from '../ItemId';
import { type ActionCallback, performAction } from './performAction';
import type { SecurityIntegrationsDevice } from './SecurityIntegrationsDevice';

/** An earlier status of a sensor, such as the last card that a reader saw. */
export type SensorStatusRecord = {
  status: readonly number[];
  statusTimestamp: Date | null;
  statusMessage: string;
  /** Seconds, for a partition whose entry or exit delay is running. */
  statusDuration?: number;
};

/** A door, lock, reader, zone or other sensor of an access-control or intrusion panel. */
export class SecurityIntegrationsDeviceSensor {
  /**
   * @param availableActions the actions that the sensor accepts
   * @param inputs the ids of the sensors that this one contains, as a door contains its lock
   * @param defaultActionTimeout in seconds, as is `maxActionTimeout`
   * @param status all states that hold now
   * @param alarm all alarms that hold now
   */
  constructor(
    public device: SecurityIntegrationsDevice,
    public id: ItemId,
    public name = '',
    public type: number = securityIntegrationsSensorType.none,
    public direction: number = securityIntegrationsSensorDirection.none,
    public availableActions: readonly number[] = [],
    public inputs: readonly ItemId[] = [],
    public defaultActionTimeout = 0,
    public maxActionTimeout = 0,
    public status: readonly number[] = [],
    public alarm: readonly number[] = [],
    public statusTimestamp: Date | null = null,
    public statusMessage = '',
    public persistedStatus: readonly SensorStatusRecord[] = [],
  ) {}

  /**
   * Has the device act on the sensor. It is one request, sent now or never.
   *
   * @param callback gets whether the device has carried it out; after a failure that is no refusal, nobody knows
   * @param timeout seconds that the action is to last, 0 for one without an end; the sensor's own when it isn't given
   * @param signal gives the request up
   */
  performAction(
    callback: ActionCallback | undefined,
    action: number,
    timeout?: number,
    signal?: AbortSignal,
  ): void {
    performAction(this, callback, action, timeout, signal);
  }
}
