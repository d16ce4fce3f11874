/** What a subscriber can hear of: the topic's text for the web service, and what fills its placeholders. */
export const pubSubTopic = {
  server: { rawTopicStr: 'server', idTypes: [] },
  serverStatus: { rawTopicStr: 'serverStatus', idTypes: [] },
  devices: { rawTopicStr: 'devices', idTypes: [] },
  cameraOsd: { rawTopicStr: 'cameraOsd', idTypes: [] },
  users: { rawTopicStr: 'users', idTypes: [] },
  userGroups: { rawTopicStr: 'userGroups', idTypes: [] },
  cameras: { rawTopicStr: 'cameras', idTypes: [] },
  activeUsers: { rawTopicStr: 'activeUsers', idTypes: [] },
  triggers: { rawTopicStr: 'triggers', idTypes: [] },
  motion: { rawTopicStr: 'motion', idTypes: [] },
  loss: { rawTopicStr: 'loss', idTypes: [] },
  plugins: { rawTopicStr: 'plugins', idTypes: [] },
  deviceConnection: { rawTopicStr: 'deviceConnection', idTypes: [] },
  cameraConnection: { rawTopicStr: 'cameraConnection', idTypes: [] },
  avgFrameSize: { rawTopicStr: 'avgFrameSize.{0}', idTypes: ['camera'] },
  securityIntegrationDevices: { rawTopicStr: 'securityIntegrationDevices', idTypes: [] },
  securityIntegrationSensors: { rawTopicStr: 'securityIntegrationSensors', idTypes: [] },
  securityIntegrationSensorStatus: { rawTopicStr: 'securityIntegrationSensorStatus', idTypes: [] },
  securityIntegrationDeviceConnection: { rawTopicStr: 'securityIntegrationDeviceConnection', idTypes: [] },
  associations: { rawTopicStr: 'associations', idTypes: [] },
  videoJPEG: { rawTopicStr: 'videoJPEG.{0}', idTypes: ['camera'] },
  videoH264: { rawTopicStr: 'videoH264.{0}', idTypes: ['camera'] },
} as const;

/** What a frame of the channel is for. */
export const protocolMessageType = {
  subscribe: 1,
  unsubscribe: 2,
  subscribed: 3,
  publish: 4,
  unsubscribed: 5,
} as const;

/** The bits of a frame's flags. */
export const protoFlags = { ackBitmask: 1, binaryBitmask: 2, bigEndianBitmask: 4 } as const;

/** What the callback of `init` hears. */
export const connectionEvent = { open: 1, timedOut: 2 } as const;

/** Why nothing came of a subscription, or of its end. */
export const websocketErrorCodes = {
  disabled: 1,
  connectionLost: 2,
  unknownTopic: 3,
  loginRequired: 4,
  sendFailed: 5,
  unknownSubscription: 6,
} as const;
