import { handOf } from './handOf';

let isByHand = true;

const note = (press: Event) => {
  if (press.isTrusted) isByHand = handOf(press) !== undefined; // the others are clicks of the application itself
};

addEventListener('pointerdown', note, { capture: true, passive: true });
addEventListener('click', note, { capture: true, passive: true });

/** Whether the last press was one by hand, not by a key or a screen reader. What hides by itself would go while they get there. */
export const wasByHand = (): boolean => isByHand;
