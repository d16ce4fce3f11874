import { TextInputType } from './TextInputType';

const TEXT_FIELDS = ['textarea', ...TextInputType.map((type) => `input[type=${type}]`)].join();

export const isTextField = (target: EventTarget | null): target is HTMLElement =>
  target instanceof HTMLElement && target.matches(TEXT_FIELDS);

const show = (field: HTMLElement) => field.scrollIntoView({ block: 'nearest' });

/** Undoes the scrolling with which a soft keyboard has moved the page. */
export function revertKeyboardScroll(): void {
  window.scrollTo(0, 0);
  document.body.scrollTop = 0;
  // One field may go while another one is being typed into.
  if (isTextField(document.activeElement)) show(document.activeElement);
}

/** Keeps a field in sight while the soft keyboard takes its part of the window, until the returned function is called. */
export function keepInSight(field: HTMLElement): () => void {
  const keep = () => show(field);
  keep();
  window.visualViewport?.addEventListener('resize', keep);
  return () => window.visualViewport?.removeEventListener('resize', keep);
}

/**
 * Tells of every touch that ends on anything but a text field, or what is marked `data-keeps-keyboard`, until the
 * returned function is called.
 */
export function listenToTouchElsewhere(onTouch: () => void): () => void {
  const listen = ({ target }: TouchEvent) => {
    const keepsKeyboard = target instanceof Element && target.closest('[data-keeps-keyboard]');
    if (!isTextField(target) && !keepsKeyboard) onTouch();
  };
  document.addEventListener('touchend', listen, true); // ahead of all who keep touches to themselves
  return () => document.removeEventListener('touchend', listen, true);
}
