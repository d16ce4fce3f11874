import { triggers } from '../../demo/site/depot/audioAndTriggers';
import { securityDevices } from '../../demo/site/depot/securityDevices';
import { securityIntegrationsSensorAction as actions } from '../../www/scripts/api-v2/head/securityIntegrationsTypes';
import { urls } from '../../www/scripts/api-v2/head/urls';

/** What `pages/doors/taps.ts` notes. Times are milliseconds since 1970. */
export type Note = { time: number } & (
  | { kind: 'press'; name: string; isDisabled: boolean }
  | { kind: 'pause' | 'resume' }
  | { kind: 'sent'; request: number; path: string; fields: Record<string, string> }
  | { kind: 'answered'; request: number; path: string; isAccepted: boolean }
);
type Sent = Extract<Note, { kind: 'sent' }>;

/** All that came of one tap, be it a double one, until nothing was under way any more. */
export type Tap = {
  /** What has happened since the tap before, such as that a trigger was held on. */
  earlier: readonly Note[];
  notes: readonly Note[];
  /** What the user was told. */
  messages: readonly string[];
  /** When the user refused to log in, if that was asked. */
  cancelledAt?: number;
  /** When actions on sensors have reached the web service. */
  arrivals: readonly number[];
};

/** What must never happen, in the words of the figures. */
export const MISTAKES = {
  twice: 'taps that were sent twice, or double taps that sent two actions',
  other: 'requests with another sensor, action or duration than the control showed',
  late: 'requests that left after a pause, a cancel or their time-out',
  silent: 'actions without an answer, or refused, of which the user was not told',
  lapsed: 'triggers that were sent "on" after their hold had lapsed',
} as const;
export type Mistake = keyof typeof MISTAKES;

/** Milliseconds after which nobody expects that a door still opens, and for which a trigger stays on by itself. */
const ACTION_PATIENCE = 10_000;
const HOLD_TIME = 5000;

/** Milliseconds that a request may take from the page to the web service on a busy machine. */
const TRANSIT_TIME = 300;

const ACTIONS: Readonly<Record<string, number>> = {
  Lock: actions.lock,
  Unlock: actions.unlock,
  Arm: actions.arm,
  Disarm: actions.disarm,
  Activate: actions.activate,
  Deactivate: actions.deactivate,
  'Enable Reader': actions.enableReader,
  'Disable Reader': actions.disableReader,
  'Arm (Away)': actions.armAway,
  'Arm (Stay)': actions.armStay,
  'Arm (No Delay)': actions.armNoEntryDelay,
  'Allow Zone': actions.inputSupervised,
  'Allow Input': actions.inputSupervised,
  'Allow Rex': actions.inputSupervised,
  'Bypass Zone': actions.inputUnsupervised,
  'Bypass Input': actions.inputUnsupervised,
  'Bypass Rex': actions.inputUnsupervised,
};

const SENSORS = securityDevices().flatMap(({ id, sensors }) =>
  sensors.map(({ sensorId, name }) => ({ device: `${id}`, sensor: `${sensorId}`, name })),
);
const TRIGGERS = triggers();

const UNITS: Readonly<Record<string, number>> = { Seconds: 1, Minutes: 60 };

/** What a control with this name is to send to a sensor, such as "Unlock, Main Gate Lock" or "10 Seconds, Side Gate Lock". */
export function readSensorControl(control: string) {
  const [, what = '', name] = /^(.+), (.+)$/.exec(control) ?? [];
  const sensor = SENSORS.find((each) => each.name === name);
  const [, count, unit = ''] = /^(\d+) (\w+)$/.exec(what) ?? [];
  const action = UNITS[unit] ? actions.unlock : ACTIONS[what];
  if (!sensor || action === undefined) return undefined;
  return { ...sensor, action: `${action}`, timeout: `${Number(count ?? 0) * (UNITS[unit] ?? 0)}` };
}

/** The trigger that a control switches, be it a row or an item of a bar. */
export const readTriggerControl = (control: string) =>
  TRIGGERS.find(({ name }) => control === name || /^Turn (?:On|Off), (.+)$/.exec(control)?.[1] === name);

type Hold = {
  /** The latest press that nothing was sent for yet. */
  pressedAt?: number;
  /** When the last "on" left that was accepted. */
  acceptedAt?: number;
};

/** Holds what one phone has sent against what its user did. */
export class TapJudge {
  /** By the id of the trigger. */
  readonly #holds = new Map<string, Hold>();
  /** Every "on" by its number. Its answer may come only with the next tap. */
  readonly #sent = new Map<number, Sent>();

  judge(tap: Tap): Mistake[] {
    return [...judgeSensor(tap), ...this.#judgeTriggers(tap)];
  }

  #judgeTriggers({ earlier, notes, messages }: Tap): Mistake[] {
    const mistakes: Mistake[] = [];
    const all = [...earlier, ...notes];
    for (const note of all) {
      if (note.kind === 'pause') this.#holds.clear();
      const pressed = note.kind === 'press' && readTriggerControl(note.name);
      if (pressed)
        this.#holds.set(`${pressed.id}`, { ...this.#holds.get(`${pressed.id}`), pressedAt: note.time });
      if (note.kind === 'answered' && note.isAccepted) this.#extendHold(note.request);
      if (note.kind !== 'sent' || note.path !== urls.trigger) continue;

      const { tid = '', state } = note.fields;
      const { pressedAt, acceptedAt = 0 } = this.#holds.get(tid) ?? {};
      if (state === 'off') {
        this.#holds.delete(tid);
        continue;
      }
      // Whoever presses what is held on ends that, so this "on" only goes on holding. The next one may do better.
      const isRepeated = note.time - acceptedAt <= HOLD_TIME;
      if (!pressedAt && !isRepeated) mistakes.push('lapsed');
      const name = TRIGGERS.find(({ id }) => `${id}` === tid)?.name ?? '';
      // Whoever has switched it off again needs to hear nothing.
      const isLatest = !all.some(
        (other) =>
          other.kind === 'press' && other.time > note.time && readTriggerControl(other.name)?.name === name,
      );
      const isTold = !isLatest || messages.some((message) => message.includes(name));
      if (pressedAt && !isRepeated && findAnswer(all, note) === false && !isTold) mistakes.push('silent');
      this.#holds.set(tid, { acceptedAt });
      this.#sent.set(note.request, note);
    }
    return mistakes;
  }

  #extendHold(request: number): void {
    const { time, fields: { tid = '' } = {} } = this.#sent.get(request) ?? {};
    const hold = this.#holds.get(tid);
    if (hold && time) hold.acceptedAt = time;
  }
}

export const isAction = (note: Note): boolean =>
  note.kind === 'sent' && note.path === urls.securityIntegrationsDeviceSensors;

const findAnswer = (notes: readonly Note[], { request }: Sent): boolean | undefined =>
  notes.flatMap((note) => (note.kind === 'answered' && note.request === request ? note.isAccepted : []))[0];

function judgeSensor({ notes, messages, cancelledAt = Number.POSITIVE_INFINITY, arrivals }: Tap): Mistake[] {
  const press = notes.find((note) => note.kind === 'press');
  const shown = press && readSensorControl(press.name);
  const sent = notes.filter((note) => note.kind === 'sent').filter(isAction);
  const mistakes: Mistake[] = sent.length > 1 ? ['twice'] : [];
  const pausedAt = notes.find(({ kind }) => kind === 'pause')?.time ?? Number.POSITIVE_INFINITY;
  const [{ time: sentAt } = { time: 0 }] = sent;
  const deadline = Math.min(pausedAt + TRANSIT_TIME, sentAt + ACTION_PATIENCE);
  if (arrivals.some((time) => time > deadline)) mistakes.push('late');
  for (const request of sent) {
    const { device, sensor, action, timeout } = request.fields;
    const isShown =
      shown?.device === device &&
      shown?.sensor === sensor &&
      shown?.action === action &&
      shown?.timeout === timeout;
    if (!isShown) mistakes.push('other');

    if (request.time > Math.min(pausedAt, cancelledAt)) mistakes.push('late');
    const isTold = messages.some((message) => message.includes(shown?.name ?? ''));
    if (!findAnswer(notes, request) && !isTold) mistakes.push('silent');
  }
  return mistakes;
}
