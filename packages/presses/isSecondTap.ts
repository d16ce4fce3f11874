import { handOf } from './handOf';

/** Milliseconds from the first tap of a double tap to the second, at most. */
const LONGEST_GAP = 300;
/** Pixels from the first tap to the second, at most. */
const GREATEST_DISTANCE = 25;

/**
 * Whether a click, or a press or release of a pointer, belongs to the second half of a double tap. Not every phone counts taps, as
 * browsers count the clicks of a mouse. Nobody counts how often a pointer went down or up.
 */
export function isSecondTap(first: MouseEvent, second: MouseEvent): boolean {
  const distance = Math.hypot(second.clientX - first.clientX, second.clientY - first.clientY);
  const isUncounted = handOf(second) !== 'mouse' || !second.type.endsWith('click');
  const isQuick = isUncounted && second.timeStamp - first.timeStamp < LONGEST_GAP;
  return distance < GREATEST_DISTANCE && (second.detail > 1 || isQuick);
}
