/** What a recorder reports as going on. */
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

/** What kind of item an event concerns besides its device. */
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

export const analyticRuleSourceType = { unknown: 0, camera: 1, audio: 2 } as const;

/** Kinds of metadata values; `wkt` is a geometry as well-known text. */
export const eventMetadataValueType = { unknown: 0, number: 1, string: 2, wkt: 3 } as const;

export const EventMonitorProfileTypes = { unknown: -1, Video: 0, View: 1 } as const;

/** What triggers a link; `Default` does as soon as a client starts the profile. */
export const EventMonitorLinkSourceTypes = {
  None: 0,
  VideoMotion: 1,
  VideoLoss: 2,
  DisconnectVideo: 3,
  DisconnectDevice: 4,
  SoftTrigger: 5,
  SecurityIntegration: 6,
  SecurityIntegrationConnected: 7,
  Default: 8,
} as const;

/** What a triggered link shows or does. */
export const EventMonitorLinkTargetTypes = {
  None: 0,
  View: 1,
  Video: 2,
  DigitalPreset: 3,
  Tour: 4,
  Audio: 5,
  Sound: 6,
  Log: 7,
} as const;

/** The push networks. `FCM` has superseded the others, but Apple's devices still give the tokens of `APNS`. */
export const PushNotificationClientType = { APNS: 0, GCM: 1, MPNS: 2, FCM: 3 } as const;
