// A value that isn't listed is kept as it comes.

/** What a log-in to a device needs. */
export const securityIntegrationsAuthType = { none: 0, userPass: 1, accessCode: 2 } as const;

/** The state of the recorder's connection to a device. */
export const securityIntegrationsDeviceConnectionStatus = {
  uninitialized: 0,
  notConnected: 1,
  connecting: 2,
  authenticating: 3,
  requestingData: 4,
  connectionSuccessful: 5,
  connectionError: 6,
  invalidCredentials: 7,
  lastCommandFailed: 8,
  operatorError: 9,
  internalError: 10,
  invalidCommand: 11,
  invalidDataFormat: 12,
} as const;

/** Kinds of sensors; `rex` is a request to exit. */
export const securityIntegrationsSensorType = {
  none: 0,
  door: 1,
  lock: 2,
  reader: 3,
  rex: 4,
  relay: 5,
  input: 6,
  partition: 7,
  zone: 8,
} as const;

export const securityIntegrationsSensorDirection = { none: 0, in: 1, out: 2 } as const;

export const securityIntegrationsSensorAction = {
  lock: 1,
  unlock: 2,
  activate: 3,
  deactivate: 4,
  arm: 5,
  armAway: 6,
  armStay: 7,
  armNoEntryDelay: 8,
  disarm: 9,
  enableReader: 10,
  disableReader: 11,
  inputSupervised: 12,
  inputUnsupervised: 13,
} as const;

/** States of a sensor, several of which may hold at once. The first thirteen are the effects of the actions. */
export const securityIntegrationsSensorState = {
  locked: 1,
  unlocked: 2,
  activated: 3,
  deactivated: 4,
  armed: 5,
  partitionArmedAway: 6,
  partitionArmedStay: 7,
  partitionArmedNoEntryDelay: 8,
  disarmed: 9,
  readerEnabled: 10,
  readerDisabled: 11,
  inputSupervised: 12,
  inputNotSupervised: 13,
  notMonitoring: 14,
  stateError: 15,
  lockFailure: 16,
  doorOpen: 17,
  doorForcedOpen: 18,
  doorOpenTooLong: 19,
  readerAccessDenied: 20,
  readerAccessGranted: 21,
  rexDenied: 22,
  rexGranted: 23,
  inputAlarmed: 24,
  intrusionAlarmed: 25,
  zoneOpen: 26,
  zoneAlarm: 27,
  /** The exit delay is running. */
  preArm: 28,
  /** The entry delay is running. */
  preDisarm: 29,
  partitionNotReady: 30,
} as const;

export const securityIntegrationsSensorAlarm = {
  none: 0,
  input: 1,
  intrusion: 2,
  zone: 3,
  doorForcedOpen: 4,
  doorOpenTooLong: 5,
} as const;

/** Why a device refused an action; `invalidSession` means that its log-in is over. */
export const securityIntegrationsSensorErrorType = { none: 0, invalidSession: 1 } as const;
