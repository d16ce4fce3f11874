import { handOf } from '@brinmoor/presses';

const claimed = new WeakSet<PointerEvent>();

/**
 * Keeps a press for what it does from its first moment on, such as turning a camera: nobody around makes a drag, a tap or a
 * hold of it. Its click comes as always.
 */
export const claimPress = (press: PointerEvent): void => void claimed.add(press);

/** Whether a press is one of the main button, or of the first finger, that nobody has claimed. A screen reader clicks besides. */
export const isFree = (press: PointerEvent): boolean =>
  press.button === 0 && press.isPrimary && handOf(press) !== undefined && !claimed.has(press);
