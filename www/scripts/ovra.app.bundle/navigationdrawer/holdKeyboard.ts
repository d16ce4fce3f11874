import { isBrowser } from '../libs/device/device';

/**
 * Keeps the focus and the Escape key in the drawer until the returned function is called, which gives the focus back.
 * The drawer lies above every dialog, also above one that opens later: that one gets the focus afterwards.
 */
export function holdKeyboard(overlay: HTMLElement, first: HTMLElement, onEscape: () => void): () => void {
  let owner: EventTarget | null = null;
  const takeFocus = () => {
    if (overlay.contains(document.activeElement)) return;
    owner = document.activeElement;
    first.focus({ preventScroll: true });
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    event.preventDefault(); // tells the dialogs beneath that the key is used up
    onEscape();
  };

  takeFocus();
  document.addEventListener('focusin', takeFocus);
  document.addEventListener('keydown', onKeyDown, true);

  return () => {
    document.removeEventListener('focusin', takeFocus);
    document.removeEventListener('keydown', onKeyDown, true);
    const isTaken = document.activeElement !== document.body && !overlay.contains(document.activeElement);
    if (isTaken || !(owner instanceof HTMLElement)) return;
    // On a phone a field would bring up the keyboard again.
    if (isBrowser() || !owner.matches('input, textarea')) owner.focus({ preventScroll: true });
  };
}
