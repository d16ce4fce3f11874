/*
 * Checks what sensors read, how they are coloured and what actions they offer, mostly with tables
 * of rows. A row names a sensor's type and states in words; `create` turns those names into the
 * numbers of the API and builds a sensor, on a connected device unless the row brings another one.
 * The functions of the neighbouring modules then run on it unmocked. Expected texts are the
 * English ones, so a changed wording fails here just as a changed rule does.
 */
import { expect, test } from 'vitest';
import * as KZWEB2 from '../../../api-v2';
import { dateText, dateTimeText, timeText } from '../UiUtils';
import { hasSensorStateUpdated, sensorIsDoor } from './SecurityIntegrationsUtils';
import { getValidSensorActions } from './sensorActions';
import { isAlarmed, isAlerted } from './sensorStates';
import { findUnnamedState, getAccessControlStatus, getSensorActionString } from './sensorTexts';

const types = KZWEB2.securityIntegrationsSensorType;
const states = KZWEB2.securityIntegrationsSensorState;
const actions = KZWEB2.securityIntegrationsSensorAction;
const alarms = KZWEB2.securityIntegrationsSensorAlarm;
/**
 * The names come from the API's own tables, so a row with a misspelt type, state or action fails
 * type checking.
 */
type Type = keyof typeof types;
type State = keyof typeof states;
type Action = keyof typeof actions;
type Fields = Partial<KZWEB2.SecurityIntegrationsDeviceSensor>;

const { connectionSuccessful } = KZWEB2.securityIntegrationsDeviceConnectionStatus;
const server = new KZWEB2.Server(new KZWEB2.Service('http://gate.example'), 'Depot', '1', false);
/**
 * Connected by default, since a partition offers no action while its device can't be reached. The
 * id tells devices apart, which the test about containers relies on.
 */
const createDevice = (id: number, enabled = true) =>
  Object.assign(new KZWEB2.SecurityIntegrationsDevice(server, id), {
    enabled,
    connectionStatus: connectionSuccessful,
  });
const device = createDevice(1);

/**
 * `fields` is spread last, so a row can replace whatever was set before it, even the id 7, the
 * device or the status.
 */
const create = (type: Type, status: readonly State[] = [], fields: Fields = {}) =>
  Object.assign(new KZWEB2.SecurityIntegrationsDeviceSensor(device, 7, 'Sensor', types[type]), {
    status: status.map((state) => states[state]),
    ...fields,
  });

const time = new Date('2026-03-04T05:06:07Z');
/**
 * There are two records because only the last one counts: if the first were read, "Nobody" would
 * turn up in the text. Null leaves the time out, whereas undefined brings back the default.
 */
const seen = (status: State, statusDuration?: number, statusTimestamp: Date | null = time): Fields => ({
  persistedStatus: [
    { status: [], statusMessage: 'Nobody', statusTimestamp: time },
    { status: [states[status]], statusMessage: 'Ann', statusTimestamp, statusDuration },
  ],
});
/**
 * Either arming or disarming is enough for a door to get a second report, behind the one about its
 * opening.
 */
const takesPartInIntrusion = { availableActions: [actions.disarm] };

// Rows with several states show which one wins: an unlocked lock with a failure reads "Lock
// Failure", while a zone lists all that holds. The row with 45 seconds shows where details go, the
// duration behind the delay and the name behind the last report. The last row has a name but no
// state, and so reads just "Normal".
test.each<[Type, State[], string, Fields?]>([
  ['door', ['doorForcedOpen'], 'Disabled', { device: createDevice(2, false) }],
  ['lock', ['stateError', 'notMonitoring'], 'Not Monitoring'],
  ['lock', ['unlocked', 'lockFailure'], 'Lock Failure'],
  ['lock', [], 'Locked'],
  ['relay', [], 'Deactivated'],
  ['rex', ['rexDenied', 'inputNotSupervised'], 'Input Bypassed'],
  ['rex', ['rexDenied'], 'Access Denied'],
  ['input', ['inputAlarmed'], 'Alarmed'],
  ['input', [], 'Alarmed', { alarm: [alarms.input] }],
  ['none', ['unlocked'], 'Unknown'],
  ['reader', ['readerAccessDenied'], 'Access Denied', seen('readerAccessGranted')],
  ['reader', [], 'Reader Activated'],
  ['reader', [], `Access Denied Ann (${dateTimeText(time)})`, seen('readerAccessDenied')],
  ['reader', [], 'Access Granted Ann', seen('readerAccessGranted', 0, null)],
  ['zone', ['zoneOpen', 'zoneAlarm', 'inputNotSupervised'], 'Zone Open/Zone Alarm/Zone Bypassed'],
  ['door', ['doorOpen', 'doorOpenTooLong'], 'Open Too Long'],
  ['door', ['disarmed'], 'Normal/Door Disarmed', takesPartInIntrusion],
  ['door', ['armed', 'preDisarm'], 'Door Entry Delay', takesPartInIntrusion],
  ['door', ['doorForcedOpen', 'intrusionAlarmed'], 'Forced Open/Intrusion Alarm', takesPartInIntrusion],
  ['partition', ['disarmed'], `Disarmed: Ann (${dateText(time)} ${timeText(time)})`, seen('disarmed')],
  ['partition', ['armed', 'partitionArmedAway'], 'Armed (Away)'],
  ['partition', ['armed', 'preArm'], 'Exit Delay: Ann', seen('preArm', 0, null)],
  [
    'partition',
    ['intrusionAlarmed', 'preArm', 'partitionNotReady'],
    'Alarmed/Exit Delay (45 seconds)/Not Ready: Ann',
    seen('preArm', 45, null),
  ],
  ['partition', [], 'Normal', seen('armed')],
])('a %s with the states %j reads "%s"', (type, status, text, fields) => {
  expect(getAccessControlStatus(create(type, status, fields))).toBe(text);
});

// `unnamed` is given where the colour says more than the text. The unlocked door is alerted but
// reads "Normal", and the unknown alarm 99 turns a door alarmed that reads only "Open Too Long".
test.each<[Type, State[], Fields, { alarmed: boolean; alerted: boolean; unnamed?: string }]>([
  ['lock', ['locked'], {}, { alarmed: false, alerted: false }],
  ['lock', ['unlocked'], {}, { alarmed: false, alerted: true }],
  ['door', [], { alarm: [alarms.none] }, { alarmed: false, alerted: false }],
  ['door', [], { alarm: [alarms.doorOpenTooLong] }, { alarmed: false, alerted: true }],
  ['door', ['unlocked'], {}, { alarmed: false, alerted: true, unnamed: 'alerted' }],
  ['door', ['doorOpenTooLong'], { alarm: [99] }, { alarmed: true, alerted: true, unnamed: 'alarmed' }],
  ['zone', ['zoneAlarm'], {}, { alarmed: true, alerted: false }],
])('a %s with the states %j and %o is %o', (type, status, fields, { unnamed, ...expected }) => {
  const sensor = create(type, status, fields);
  expect({ alarmed: isAlarmed(sensor), alerted: isAlerted(sensor) }).toEqual(expected);
  // Without `unnamed` a row expects undefined: either the text accounts for the colour, or there
  // is none to account for.
  expect(findUnnamedState(sensor)).toBe(unnamed);
});

// Listed actions are candidates. A locked lock that lists both lock and unlock has each turned
// into unlock, and the duplicate is dropped. A door can be disarmed without reporting a state, but
// armed only if it reports being disarmed. In the last row the action becomes its opposite, and as
// doors have no label for it, the text ends with the number of the type.
test.each<[Type, State[], Action[], string[]]>([
  ['lock', ['locked'], ['lock', 'unlock'], ['Unlock']],
  ['lock', ['unlocked'], ['lock', 'unlock'], ['Lock']],
  ['partition', ['disarmed'], ['arm', 'armAway', 'armStay', 'disarm'], ['Arm', 'Arm (Away)', 'Arm (Stay)']],
  ['partition', ['armed'], ['arm', 'armAway', 'disarm'], ['Disarm']],
  ['partition', ['armed'], ['arm'], []],
  ['partition', ['partitionArmedAway'], ['armAway', 'disarm'], ['Disarm']],
  ['partition', ['preDisarm'], ['armAway', 'disarm'], ['Disarm']],
  ['partition', ['preArm'], ['armAway', 'disarm'], ['Disarm']],
  ['partition', ['intrusionAlarmed'], ['armAway', 'disarm'], ['Disarm']],
  ['partition', ['disarmed', 'intrusionAlarmed'], ['armAway', 'disarm'], ['Arm (Away)']],
  ['partition', ['disarmed', 'partitionNotReady'], ['armAway', 'disarm'], []],
  ['partition', ['disarmed', 'stateError'], ['armAway', 'disarm'], []],
  ['partition', [], ['armAway', 'disarm'], []],
  ['door', [], ['arm', 'disarm'], ['Disarm']],
  ['zone', ['inputNotSupervised'], ['inputSupervised', 'inputUnsupervised'], ['Allow Zone']],
  ['door', [], ['inputSupervised'], ['Unknown action input unsupervised: 1']],
])('a %s with the states %j that lists %j offers %j', (type, status, availableActions, offered) => {
  const sensor = create(type, status, { availableActions: availableActions.map((each) => actions[each]) });
  const texts = getValidSensorActions(sensor).map((each) =>
    getSensorActionString(each.sensorType, each.actionType),
  );
  expect(texts).toEqual(offered);
});

test('a zone offers nothing while its partition is armed', () => {
  // The zone reports nothing, so it doesn't count as bypassed, and bypassing is what it can offer.
  const zone = create('zone', [], { availableActions: [actions.inputUnsupervised] });
  expect(getValidSensorActions(zone, create('partition', ['disarmed']))).toHaveLength(1);
  expect(getValidSensorActions(zone, create('partition', ['armed']))).toEqual([]);
});

test('an action has worked once its own state is reported', () => {
  // Being armed in general doesn't confirm the mode that was asked for: arming away waits for its
  // own state.
  expect(hasSensorStateUpdated(create('partition', ['armed']), actions.armAway)).toBe(false);
  expect(hasSensorStateUpdated(create('partition', ['partitionArmedAway']), actions.armAway)).toBe(true);
  // 99 has no entry in the table of effects, so no state can confirm it.
  expect(hasSensorStateUpdated(create('lock', ['locked']), 99)).toBe(false);
});

test('a lock is a door of its own unless something on its own device contains it', () => {
  // The lock's id is text and the door's input is a number, so this also checks that the two forms
  // match.
  const lock = create('lock', [], { id: '8' });
  const holder = (fields: Fields) => create('door', [], { inputs: [8], ...fields });
  expect(sensorIsDoor(lock, [lock, holder({})])).toBe(false);
  // Id 8 on device 2 is another sensor, so the lock is left without a container.
  expect(sensorIsDoor(lock, [lock, holder({ device: createDevice(2) })])).toBe(true);
  // It lists its own id, in the other form. If that counted, the lock would be its own container
  // and drop out of the doors.
  const itself = create('lock', [], { id: 8, inputs: ['8'] });
  expect(sensorIsDoor(itself, [itself])).toBe(true);
});
