/** Pixels that browsers tell of one notch of a wheel. */
export const NOTCH = 100;

/** What an event of a wheel counts by: pixels, lines, of which a notch has three, or pages. */
const UNITS = [1, NOTCH / 3, NOTCH];

/** How far a wheel has turned, downwards where positive. A touchpad tells a few pixels at a time. */
export const pixelsOf = ({ deltaY, deltaMode }: WheelEvent): number => deltaY * (UNITS[deltaMode] ?? 1);

/** Pixels that make a step. Whoever only brushes a touchpad makes fewer. */
const STEP = 10;

/** Pixels that a mouse tells again and again, at least. The events of a touchpad are only alike where they are small. */
const SMALLEST_NOTCH = 30;

/** Milliseconds from one event of a touchpad to the next, at most. */
const LONGEST_GAP = 100;

/** Milliseconds after which a hand begins anew. Until then, the small turns of a fine wheel add up. */
const REST = 1000;

type Turn = { readonly pixels: number; readonly at: number };

/** Whether a hand has made a turn, and not the touchpad, which goes on for a second or two after the fingers have left. */
function isByHand(turn: Turn, before: Turn): boolean {
  const [size, last] = [Math.abs(turn.pixels), Math.abs(before.pixels)];
  const isNextNotch = size === last && size >= SMALLEST_NOTCH;
  return size > last || isNextNotch || turn.at - before.at > LONGEST_GAP;
}

/**
 * Follows a wheel or a touchpad. The returned function gives the step that an event makes: 1 downwards, -1 upwards, or 0. No event
 * tells whether the fingers are still there, but once they have left, each is smaller than the one before.
 */
export function followWheel(): (event: WheelEvent) => number {
  let last: Turn = { pixels: 0, at: 0 };
  /** Pixels since the last step. */
  let turned = 0;
  /** Only then can a touchpad go on by itself. */
  let hasStepped = false;
  return (event) => {
    const turn = { pixels: pixelsOf(event), at: event.timeStamp };
    if (turn.pixels === 0) return 0; // sideways
    const before = last;
    last = turn;
    if (turn.pixels * before.pixels <= 0 || turn.at - before.at > REST) {
      turned = 0;
      hasStepped = false;
    }
    const isPinch = event.ctrlKey; // it ends with the fingers
    if (hasStepped && !isPinch && !isByHand(turn, before)) return 0;
    turned += turn.pixels;
    if (Math.abs(turned) < STEP) return 0;
    turned = 0;
    hasStepped = true;
    return Math.sign(turn.pixels);
  };
}
