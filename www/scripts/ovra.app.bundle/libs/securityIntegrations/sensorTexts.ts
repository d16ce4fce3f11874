/*
 * Turns the numbers that sensors, actions and connections come with into texts for people. For a
 * sensor, its type picks a describer, which tests the states in a fixed order and returns reports:
 * untranslated status keys, each with an optional detail. Translation waits until
 * `getAccessControlStatus` joins them, because `findUnnamedState` compares the same keys with its
 * lists of alarms and alerts. Actions and connections are plain lookups with a fallback for
 * numbers that have no label.
 */
import * as KZWEB2 from '../../../api-v2';
import { durationText } from '../numberTexts';
import { dateText, dateTimeText, formatString, timeText } from '../UiUtils';
import { ActionTypes, ConnectionTypes, StatusTypes } from './SecurityIntegrationsStatusTypes';
import {
  isActivated,
  isAlarmed,
  isAlerted,
  isArmed,
  isDisarmed,
  isDoorForcedOpen,
  isDoorOpen,
  isDoorOpenTooLong,
  isInputAlarmed,
  isIntrusionAlarmed,
  isLockFailure,
  isNotMonitoring,
  isPartitionArmedAway,
  isPartitionArmedNoEntryDelay,
  isPartitionArmedStay,
  isPartitionNotReady,
  isPreArm,
  isPreDisarm,
  isReaderDenied,
  isReaderDisabled,
  isReaderGranted,
  isRexDenied,
  isRexGranted,
  isStateError,
  isUnlocked,
  isUnsupervised,
  isZoneAlarm,
  isZoneOpen,
  lastSensorStatus,
  supportsIntrusion,
} from './sensorStates';

/* What people read about sensors and their devices. */

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

/** One thing that a sensor reports. */
export type SensorReport = {
  /** One of `StatusTypes`, untranslated, since two of them may read alike. */
  state: string;
  /** What stands behind it, such as who has armed a partition; often empty. */
  detail: string;
};

/**
 * The order of cases matters: `first` takes the earliest that holds, and `every` keeps the order
 * of the list, whatever the order in the sensor's status.
 */
type Case = readonly [holds: (sensor: Sensor) => boolean, state: string];

const types = KZWEB2.securityIntegrationsSensorType;
const actions = KZWEB2.securityIntegrationsSensorAction;

/**
 * The detail is appended to the translated state as it is, so it has to bring its own leading
 * space or colon.
 */
const report = (state: string, detail = ''): SensorReport => ({ state, detail });

/** The first case that holds. */
const first = (sensor: Sensor, cases: readonly Case[], otherwise: string): SensorReport =>
  report(cases.find(([holds]) => holds(sensor))?.[1] ?? otherwise);

/** All cases that hold. */
const every = (sensor: Sensor, cases: readonly Case[]): readonly SensorReport[] =>
  cases.filter(([holds]) => holds(sensor)).map(([, state]) => report(state));

/** What a sensor reports, translated; several things are joined by "/". */
export const getAccessControlStatus = (sensor: Sensor): string =>
  getSensorReports(sensor)
    .map(({ state, detail }) => KZ._(state) + detail)
    .join('/');

/** What a sensor reports: one thing at least. */
export function getSensorReports(sensor: Sensor): readonly SensorReport[] {
  // These three checks outrank whatever else is reported. A door forced open on a disabled device
  // reads "Disabled", and a lock with both of the states below reads "Not Monitoring".
  if (!sensor.device.enabled) return [report(StatusTypes.STATUS_DISABLED)];
  if (isNotMonitoring(sensor)) return [report(StatusTypes.STATUS_NOT_MONITORING)];
  if (isStateError(sensor)) return [report(StatusTypes.STATUS_STATE_ERROR)];
  // A type without a describer, such as `none`, ends up here whatever its states are.
  return describers[sensor.type]?.(sensor) ?? [report(StatusTypes.STATUS_UNKNOWN)];
}

/**
 * `describeDoor` and `describePartition` can stand here ahead of their code because function
 * declarations are hoisted. Constants defined further down, such as `orNormal`, may be used only
 * inside the functions, which run after the module has loaded.
 */
const describers: Readonly<Record<number, (sensor: Sensor) => readonly SensorReport[]>> = {
  [types.door]: describeDoor,
  // A failure outranks being unlocked, and a lock that reports neither reads as locked.
  [types.lock]: (sensor) => [
    first(
      sensor,
      [
        [isLockFailure, StatusTypes.STATUS_LOCK_FAILURE],
        [isUnlocked, StatusTypes.STATUS_UNLOCKED],
      ],
      StatusTypes.STATUS_LOCKED,
    ),
  ],
  [types.reader]: (sensor) => [describeReader(sensor)],
  // Bypassing comes first: an exit request that is both denied and bypassed reads "Input
  // Bypassed".
  [types.rex]: (sensor) => [
    first(
      sensor,
      [
        [isUnsupervised, StatusTypes.STATUS_INPUT_BYPASSED],
        [isRexDenied, StatusTypes.STATUS_ACCESS_DENIED],
        [isRexGranted, StatusTypes.STATUS_REX_GRANTED],
        [isInputAlarmed, StatusTypes.STATUS_ALARMED],
      ],
      StatusTypes.STATUS_NORMAL,
    ),
  ],
  [types.relay]: (sensor) => [
    first(sensor, [[isActivated, StatusTypes.STATUS_RELAY_ACTIVATED]], StatusTypes.STATUS_RELAY_DEACTIVATED),
  ],
  [types.input]: (sensor) => [
    first(
      sensor,
      [
        [isUnsupervised, StatusTypes.STATUS_INPUT_BYPASSED],
        [isInputAlarmed, StatusTypes.STATUS_ALARMED],
      ],
      StatusTypes.STATUS_NORMAL,
    ),
  ],
  [types.partition]: describePartition,
  // Unlike the types that show one state, a zone shows all that hold, so one that is open, in
  // alarm and bypassed gets three reports.
  [types.zone]: (sensor) =>
    orNormal(
      every(sensor, [
        [isInputAlarmed, StatusTypes.STATUS_ALARMED],
        [isZoneOpen, StatusTypes.STATUS_ZONE_OPEN],
        [isZoneAlarm, StatusTypes.STATUS_ZONE_ALARM],
        [isUnsupervised, StatusTypes.STATUS_ZONE_BYPASSED],
      ]),
    ),
};

/**
 * Keeps the promise of at least one report where a describer may find nothing.
 */
const orNormal = (reports: readonly SensorReport[]): readonly SensorReport[] =>
  reports.length > 0 ? reports : [report(StatusTypes.STATUS_NORMAL)];

function describeDoor(door: Sensor): readonly SensorReport[] {
  // Only the gravest opening is kept: a door that is open, and has been for too long, reads "Open
  // Too Long". The list may stay empty, since whether that means normal is decided below.
  const openings = every(door, [
    [isDoorForcedOpen, StatusTypes.STATUS_FORCED_OPEN],
    [isDoorOpenTooLong, StatusTypes.STATUS_OPEN_TOO_LONG],
    [isDoorOpen, StatusTypes.STATUS_DOOR_OPEN],
  ]).slice(0, 1);
  if (!supportsIntrusion(door)) return orNormal(openings);
  // Armed is the fallback, not a tested case: a door that takes part in intrusion and reports none
  // of these states reads as armed. Disarmed comes last, so an alarm or a delay outranks it.
  const intrusion = first(
    door,
    [
      [isIntrusionAlarmed, StatusTypes.STATUS_DOOR_ALARM],
      [isPreArm, StatusTypes.STATUS_DOOR_PRE_ARM],
      [isPreDisarm, StatusTypes.STATUS_DOOR_PRE_DISARM],
      [isDisarmed, StatusTypes.STATUS_DOOR_DISARMED],
    ],
    StatusTypes.STATUS_DOOR_ARMED,
  );
  // During the entry delay somebody is coming in: that is anything but normal.
  return [...(isPreDisarm(door) ? openings : orNormal(openings)), intrusion];
}

/**
 * The present state outranks the history: a reader that reports a denial now reads "Access Denied"
 * without a name, even if its last record is a granted access.
 */
function describeReader(reader: Sensor): SensorReport {
  if (isReaderDisabled(reader)) return report(StatusTypes.STATUS_READER_DISABLED);
  if (isReaderDenied(reader)) return report(StatusTypes.STATUS_ACCESS_DENIED);
  const last = lastSensorStatus(reader);
  // With no record there is no card or time to show, so what the reader reports now has to do.
  if (!last) {
    return report(
      isReaderGranted(reader) ? StatusTypes.STATUS_ACCESS_GRANTED : StatusTypes.STATUS_READER_ACTIVATED,
    );
  }
  // The last record is read as either denied or granted: without the denied state it counts as
  // granted.
  const isDenied = last.status.includes(KZWEB2.securityIntegrationsSensorState.readerAccessDenied);
  const { statusMessage: card, statusTimestamp: time } = last;
  // Card and time are independent, and each is left out when missing. A card "Ann" without a time
  // gives " Ann".
  return report(
    isDenied ? StatusTypes.STATUS_ACCESS_DENIED : StatusTypes.STATUS_ACCESS_GRANTED,
    (card ? ` ${card}` : '') + (time ? ` (${dateTimeText(time)})` : ''),
  );
}

/**
 * Reports come in ranks. An alarm or a running delay replaces the armed modes, not being ready is
 * added to either, and plain armed or disarmed shows only if none of these hold. So a partition
 * that is both armed and armed away reads just "Armed (Away)".
 */
function describePartition(partition: Sensor): readonly SensorReport[] {
  const last = lastSensorStatus(partition);
  // Kept apart from the alarm, so that the duration goes behind a delay and is dropped when none
  // is running.
  const delays = every(partition, [
    [isPreArm, StatusTypes.STATUS_PRE_ARM],
    [isPreDisarm, StatusTypes.STATUS_PRE_DISARM],
  ]);
  // A duration of 0 counts as none, so no empty countdown is shown.
  const delay = last?.statusDuration ? ` (${durationText(last.statusDuration)})` : '';
  // With an alarm, an exit delay and 45 seconds this gives "Alarmed" and "Exit Delay (45
  // seconds)". Not being ready and the user follow below, which makes "Alarmed/Exit Delay (45
  // seconds)/Not Ready: Ann".
  const urgent = [
    ...every(partition, [[isIntrusionAlarmed, StatusTypes.STATUS_ALARMED]]),
    ...withDetail(delays, delay),
  ];
  const modes: readonly Case[] = [
    [isPartitionArmedStay, StatusTypes.STATUS_ARMED_STAY],
    [isPartitionArmedAway, StatusTypes.STATUS_ARMED_AWAY],
    [isPartitionArmedNoEntryDelay, StatusTypes.STATUS_ARMED_NO_ENTRY_DELAY],
  ];
  const special = [
    ...(urgent.length > 0 ? urgent : every(partition, modes)),
    ...every(partition, [[isPartitionNotReady, StatusTypes.STATUS_NOT_READY]]),
  ];
  const plain: readonly Case[] = [
    [isArmed, StatusTypes.STATUS_ARMED],
    [isDisarmed, StatusTypes.STATUS_DISARMED],
  ];
  const reports = special.length > 0 ? special : every(partition, plain);
  const who = describeLastChange(last);
  // The name is added before the fallback: an empty list has no last report to carry it, so a
  // partition without a state reads "Normal", not "Normal: Ann". An empty `who` adds no colon
  // either.
  return orNormal(withDetail(reports, who && `: ${who}`));
}

/**
 * The texts that account for the alarmed colour. A new status for an alarm belongs here too, or
 * `findUnnamedState` takes it for unexplained.
 */
const alarms: readonly string[] = [
  StatusTypes.STATUS_FORCED_OPEN,
  StatusTypes.STATUS_DOOR_ALARM,
  StatusTypes.STATUS_ALARMED,
  StatusTypes.STATUS_ZONE_ALARM,
];

/**
 * The same for the alerted colour. Being unlocked is named for a lock, but a door has no such
 * text, so an unlocked door comes out as unnamed.
 */
const alerts: readonly string[] = [
  StatusTypes.STATUS_OPEN_TOO_LONG,
  StatusTypes.STATUS_LOCK_FAILURE,
  StatusTypes.STATUS_UNLOCKED,
  StatusTypes.STATUS_ACCESS_DENIED,
  StatusTypes.STATUS_PRE_ARM,
  StatusTypes.STATUS_PRE_DISARM,
  StatusTypes.STATUS_DOOR_PRE_ARM,
  StatusTypes.STATUS_DOOR_PRE_DISARM,
  StatusTypes.STATUS_INPUT_BYPASSED,
  StatusTypes.STATUS_ZONE_BYPASSED,
  StatusTypes.STATUS_NOT_MONITORING,
  StatusTypes.STATUS_STATE_ERROR,
];

/** What a sensor reports beyond its status text: only the colour would tell it then. */
export function findUnnamedState(sensor: Sensor): 'alarmed' | 'alerted' | undefined {
  // Alarmed is tested first, and then only alarm texts count. A door open too long with an unknown
  // alarm gives "alarmed", although its text would explain an alert.
  const found = isAlarmed(sensor) ? 'alarmed' : isAlerted(sensor) ? 'alerted' : undefined;
  const names = found === 'alarmed' ? alarms : alerts;
  return getSensorReports(sensor).some(({ state }) => names.includes(state)) ? undefined : found;
}

/** Puts something behind the last report, if there is one. */
const withDetail = (reports: readonly SensorReport[], detail: string): readonly SensorReport[] =>
  reports.map((each, index) =>
    index === reports.length - 1 ? { ...each, detail: each.detail + detail } : each,
  );

/** Who armed or disarmed a partition, and when. */
function describeLastChange(last: ReturnType<typeof lastSensorStatus>): string {
  // Without a record both stay empty and the result is an empty string. With a user but no time,
  // it is the name alone.
  const { statusMessage: user = '', statusTimestamp: time } = last ?? {};
  return time ? `${user} (${dateText(time)} ${timeText(time)})` : user;
}

/**
 * Makes one row of the tables below: the text for each of the two actions, keyed by the action's
 * number.
 */
const supervision = (allow: string, bypass: string) => ({
  [actions.inputSupervised]: allow,
  [actions.inputUnsupervised]: bypass,
});

/** By the type of the sensor and the action. */
const supervisionLabels: Readonly<Record<number, Readonly<Record<number, string>>>> = {
  [types.input]: supervision(ActionTypes.STATUS_ALLOW_INPUT, ActionTypes.STATUS_BYPASS_INPUT),
  [types.rex]: supervision(ActionTypes.STATUS_ALLOW_REX, ActionTypes.STATUS_BYPASS_REX),
  [types.zone]: supervision(ActionTypes.STATUS_ALLOW_ZONE, ActionTypes.STATUS_BYPASS_ZONE),
};

/**
 * For sensor types without labels of their own. `{0}` is filled with the number of the type in
 * `getSensorActionString`, after translation.
 */
const unknownSupervision: Readonly<Record<number, string>> = supervision(
  KZ.N_('Unknown action input supervised: {0}'),
  KZ.N_('Unknown action input unsupervised: {0}'),
);

/**
 * These read the same for all sensor types. The two supervision actions must stay out, since this
 * table is looked up first and would hide their labels by type.
 */
const actionLabels: Readonly<Record<number, string>> = {
  [actions.lock]: ActionTypes.STATUS_LOCK,
  [actions.unlock]: ActionTypes.STATUS_UNLOCK,
  [actions.arm]: ActionTypes.STATUS_ARM,
  [actions.disarm]: ActionTypes.STATUS_DISARM,
  [actions.activate]: ActionTypes.STATUS_ACTIVATE,
  [actions.deactivate]: ActionTypes.STATUS_DEACTIVATE,
  [actions.enableReader]: ActionTypes.STATUS_ENABLE_READER,
  [actions.disableReader]: ActionTypes.STATUS_DISABLE_READER,
  [actions.armAway]: ActionTypes.STATUS_ARM_AWAY,
  [actions.armStay]: ActionTypes.STATUS_ARM_STAY,
  [actions.armNoEntryDelay]: ActionTypes.STATUS_ARM_NO_DELAY,
};

/** What a button says that has a sensor do something; empty for an action without a name. */
export function getSensorActionString(sensorType: number, action: number): string {
  // From the general to the particular to the fallback. Bypassing a zone misses the first table
  // and finds its label in the second; for a door the second has no row, so the third gives
  // "Unknown action input unsupervised: 1".
  const label = actionLabels[action] ?? supervisionLabels[sensorType]?.[action] ?? unknownSupervision[action];
  return label ? formatString(KZ._(label), [sensorType]) : '';
}

const connections = KZWEB2.securityIntegrationsDeviceConnectionStatus;

/**
 * The keys also decide what `isConnectionKnown` answers, so adding a text here makes that status
 * count as known.
 */
const connectionTexts: Readonly<Record<number, string>> = {
  [connections.uninitialized]: ConnectionTypes.STATUS_UNINITIALIZED,
  [connections.notConnected]: ConnectionTypes.STATUS_NOT_CONNECTED,
  [connections.connecting]: ConnectionTypes.STATUS_CONNECTING,
  [connections.authenticating]: ConnectionTypes.STATUS_AUTHENTICATING,
  [connections.requestingData]: ConnectionTypes.STATUS_REQUESTING_DATE_FROM_DEVICE,
  [connections.connectionSuccessful]: ConnectionTypes.STATUS_CONNECTED,
  [connections.connectionError]: ConnectionTypes.STATUS_CONNECTION_ERROR,
  [connections.invalidCredentials]: ConnectionTypes.STATUS_INVALID_USERNAME_PASSWORD,
  [connections.lastCommandFailed]: ConnectionTypes.STATUS_LAST_COMMAND_FAILED,
  [connections.operatorError]: ConnectionTypes.STATUS_OPERATOR_ERROR,
  [connections.internalError]: ConnectionTypes.STATUS_INTERNAL_ERROR,
  [connections.invalidCommand]: ConnectionTypes.STATUS_INVALID_COMMAND,
  [connections.invalidDataFormat]: ConnectionTypes.STATUS_INVALID_DATA_FORMAT,
};

/** Whether a connection is of a kind that this version has a text for. */
export const isConnectionKnown = (connectionStatus: number): boolean => connectionStatus in connectionTexts;

/**
 * A status without a text reads as unknown; callers who must tell that apart can ask
 * `isConnectionKnown`.
 */
export const getDeviceConnectionStatusString = (connectionStatus: number): string =>
  KZ._(connectionTexts[connectionStatus] ?? ConnectionTypes.STATUS_UNKNOWN);
