import { afterPress } from '@brinmoor/presses';
import { TextInputType } from './TextInputType';

const TEXT_FIELDS = ['textarea', ...TextInputType.map((type) => `input[type=${type}]`)].join();

export const isTextField = (target: EventTarget | null): target is HTMLElement =>
  target instanceof HTMLElement && target.matches(TEXT_FIELDS);

/** Presses whose click may still come, and hits what lies under the finger by then. */
const presses = new Set<PointerEvent>();

/** What has to wait for them. */
const moves = new Set<() => void>();

function onPress(down: PointerEvent): void {
  presses.add(down);
  afterPress(down, () => {
    presses.delete(down);
    if (presses.size > 0) return;
    const due = [...moves];
    moves.clear();
    for (const move of due) move();
  });
}

addEventListener('pointerdown', onPress, { capture: true, passive: true });

/** Does what moves the page because of a soft keyboard, but never between a tap and its click. */
export function moveAfterTap(move: () => void): void {
  if (presses.size > 0) moves.add(move);
  else move();
}

/** Undoes the scrolling with which a soft keyboard has moved the page. */
export const revertKeyboardScroll = (): void => moveAfterTap(scrollBack);

function scrollBack(): void {
  window.scrollTo(0, 0);
  document.body.scrollTop = 0;
  // One field may go while another one is being typed into.
  if (isTextField(document.activeElement)) document.activeElement.scrollIntoView({ block: 'nearest' });
}

/**
 * Tells of every touch that ends on anything but a text field, or what is marked `data-keeps-keyboard`, once its click
 * is over, until the returned function is called.
 */
export function listenToTouchElsewhere(onTouch: () => void): () => void {
  const listen = ({ target }: TouchEvent) => {
    const keepsKeyboard = target instanceof Element && target.closest('[data-keeps-keyboard]');
    if (!isTextField(target) && !keepsKeyboard) moveAfterTap(onTouch);
  };
  document.addEventListener('touchend', listen, true); // ahead of all who keep touches to themselves
  return () => {
    document.removeEventListener('touchend', listen, true);
    moves.delete(onTouch);
  };
}
