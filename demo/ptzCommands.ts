/*
 * Turns the parameters of a request into one command and carries it out on whatever is steered.
 * commandOf picks the command, and steer then changes the speeds, recalls a preset or passes a
 * direction to move. Input that can't be understood ends in a Refusal.
 */
import { ptzDirections } from '../www/scripts/api-v2/head/mediaTypes';
import type { Aim } from './pictures/Picture';
import { Refusal } from './Refusal';
import type { PtzCommand } from './steering';

/** How fast a camera turns and zooms, in percent. */
export type Speeds = { pan: number; tilt: number; zoom: number };

/** A stored position. */
export type Preset = Aim & { readonly name: string };

/** What takes PTZ commands: a mechanical camera or a digital-PTZ view. */
export type Steerable = {
  readonly presets: readonly Preset[];
  speeds: Speeds;
  move(direction: string): void;
  recall(preset: Preset): void;
};

/** Where a direction leads: -1, 0 or 1 for each way. */
export type Step = { readonly right: number; readonly up: number; readonly closer: number };

const step = (right: number, up: number, closer = 0): Step => ({ right, up, closer });

/**
 * Right, up and closer are positive, so upLeft is -1, 1, 0. Zooming leaves the other two at 0.
 */
const steps: ReadonlyMap<string, Step> = new Map([
  [ptzDirections.none, step(0, 0)],
  [ptzDirections.up, step(0, 1)],
  [ptzDirections.down, step(0, -1)],
  [ptzDirections.left, step(-1, 0)],
  [ptzDirections.right, step(1, 0)],
  [ptzDirections.upLeft, step(-1, 1)],
  [ptzDirections.upRight, step(1, 1)],
  [ptzDirections.downLeft, step(-1, -1)],
  [ptzDirections.downRight, step(1, -1)],
  [ptzDirections.zoomIn, step(0, 0, 1)],
  [ptzDirections.zoomOut, step(0, 0, -1)],
]);

export function stepOf(direction: string): Step {
  const found = steps.get(direction);
  if (!found) throw new Refusal('Unknown direction');
  return found;
}

/** Numbers the presets as clients know them. */
export const describePresets = ({ presets }: Steerable) =>
  presets.map(({ name }, index) => ({ id: `${index + 1}`, name }));

/**
 * readSpeeds takes these apart by position, so the order has to stay pan, tilt, zoom.
 */
const SPEED_FIELDS = ['pspeed', 'tspeed', 'zpeed'];

/** The one command that a request carries, unless it only asks for presets. */
export function commandOf(data: URLSearchParams): Pick<PtzCommand, 'kind' | 'value'> | undefined {
  const [direction, preset] = [data.get('dir'), data.get('preset')];
  // A preset wins over a direction, and a direction over a speed. An empty preset still counts as
  // one, and steer refuses it.
  if (preset !== null) return { kind: 'preset', value: preset };
  if (direction !== null)
    return { kind: direction === ptzDirections.none ? 'stop' : 'move', value: direction };
  const [speed] = SPEED_FIELDS.flatMap((name) => data.getAll(name));
  return speed === undefined ? undefined : { kind: 'speed', value: speed };
}

export function steer(
  steered: Steerable,
  { kind, value }: Pick<PtzCommand, 'kind' | 'value'>,
  data: URLSearchParams,
): void {
  // Reads all speeds from the request again, since the value holds just the first one found.
  if (kind === 'speed') steered.speeds = readSpeeds(data, steered.speeds);
  else if (kind === 'preset') {
    // Presets count from 1 as in describePresets, and the texts must be equal: "01" finds nothing.
    const preset = steered.presets.find((_preset, index) => `${index + 1}` === value);
    if (!preset) throw new Refusal('Unknown preset');
    steered.recall(preset);
  } else steered.move(value);
}

/** A speed that isn't named stays. */
function readSpeeds(data: URLSearchParams, { pan, tilt, zoom }: Speeds): Speeds {
  // Limits to 0 to 100, so 150 becomes 100. A missing field gives undefined and thereby the
  // present speed, while a 0 is kept.
  const [pspeed = pan, tspeed = tilt, zpeed = zoom] = SPEED_FIELDS.map((name) =>
    data.has(name) ? Math.min(100, Math.max(0, readNumber(data, name))) : undefined,
  );
  return { pan: pspeed, tilt: tspeed, zoom: zpeed };
}

export function readNumber(data: URLSearchParams, name: string): number {
  // Text after the number is ignored, so "12x" gives 12. A missing or empty value gives NaN and is
  // refused, as is Infinity.
  const number = Number.parseFloat(data.get(name) ?? '');
  if (!Number.isFinite(number)) throw new Refusal(`${name} is no number.`);
  return number;
}
