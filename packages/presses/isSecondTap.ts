import { type Hand, handOf } from './handOf';

/** Milliseconds from the first tap of a double tap to the second, at most. Desktops give a mouse half a second. */
const LONGEST_GAP: Readonly<Record<Hand, number>> = { finger: 350, pen: 350, mouse: 500 };
/** Pixels from the first tap to the second, at most: two taps of a finger are never at one place. */
const GREATEST_DISTANCE = 30;

/**
 * Whether a click, or a press or release of a pointer, belongs to the second half of a double tap. Not every phone counts taps, as
 * browsers count the clicks of a mouse. Nobody counts how often a pointer went down or up.
 */
export function isSecondTap(first: MouseEvent, second: MouseEvent): boolean {
  const hand = handOf(second);
  if (!hand) return false; // keys and screen readers press once
  const distance = Math.hypot(second.clientX - first.clientX, second.clientY - first.clientY);
  const isCounted = hand === 'mouse' && second.type.endsWith('click');
  const isQuick = !isCounted && second.timeStamp - first.timeStamp < LONGEST_GAP[hand];
  return distance < GREATEST_DISTANCE && (second.detail > 1 || isQuick);
}
