import type { ItemId } from '../ItemId';
import type { Server } from '../Server';

export const EventType = {
  unknown: 0,
  videoMotion: 1,
  videoLoss: 2,
  inputTrigger: 3,
  serialPort: 4,
  serialProfile: 5,
  buttonInput: 6,
  deviceFailure: 7,
  deviceTemperature: 8,
  deviceFan: 9,
  devicePowerSupply: 10,
  storage: 11,
  videoThrottling: 13,
  systemVoltage: 14,
  systemTemperature: 15,
  systemFan: 16,
  archiveConnection: 17,
  archiveTask: 18,
  recordContentAge: 19,
  archiveContentAge: 20,
  ipCameraConnection: 21,
  softTrigger: 22,
  timeTrigger: 23,
  analytics: 24,
  outboundConnection: 25,
  securityIntegrationConnection: 26,
  securityIntegrationAlert: 27,
  securityIntegrationAlarm: 28,
  serialPortConnection: 29,
} as const;

export const EventItemType = {
  unknown: 0,
  camera: 1,
  audio: 2,
  inputTrigger: 3,
  serialKeyword: 4,
  serialProfile: 5,
  analyticsRule: 6,
  securityIntegrationSensor: 7,
} as const;

/** A further item that an event concerns, besides its device. */
export class EventExtraInfo {
  constructor(
    readonly server: Server,
    readonly id: ItemId,
    readonly type: number,
  ) {}
}

/** Something that a recorder reports as going on. Published as `Event`. */
export class RecorderEvent {
  /** @param time when the event was triggered; null when the recorder's text can't be read */
  constructor(
    readonly server: Server,
    readonly type: number,
    readonly time: Date | null,
    readonly deviceId: ItemId | null = null,
    readonly extraInfo: EventExtraInfo | null = null,
  ) {}
}
