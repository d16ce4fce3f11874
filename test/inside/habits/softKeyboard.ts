import { type End, replace } from './replace';

/** Over the lower half of the page lies a keyboard. On an iPad, that may be the one of the application beside it. */
export function coverPage(): End {
  const { visualViewport: viewport } = window;
  if (!viewport) throw new Error('No keyboard can cover a page without a visual viewport.');
  const uncover = replace(viewport, 'height', { get: () => innerHeight / 2 });
  const tell = () => viewport.dispatchEvent(new Event('resize'));
  tell();
  return () => {
    uncover();
    tell();
  };
}

/** Whoever comes to a text field gets a keyboard, until they leave. It moves for a while, nobody knows how long: here, for none. */
export function coverPageForField(): End {
  const listening = new AbortController();
  let uncover: End | undefined;
  const serve = (focused: EventTarget | null) => {
    const isWanted = focused instanceof Element && focused.matches('input, textarea');
    if (isWanted) uncover ??= coverPage();
    else {
      uncover?.();
      uncover = undefined;
    }
  };
  addEventListener('focusin', ({ target }) => serve(target), listening);
  addEventListener('focusout', ({ relatedTarget }) => serve(relatedTarget), listening);
  return () => {
    listening.abort();
    serve(null);
  };
}

/** In Safari, no button takes the focus from a text field: whoever presses one keeps their keyboard. */
export function keepFocusFromButtons(): End {
  const listening = new AbortController();
  const keep = (event: MouseEvent) => {
    if (event.target instanceof Element && event.target.closest('button')) event.preventDefault();
  };
  addEventListener('mousedown', keep, { capture: true, signal: listening.signal });
  return () => listening.abort();
}

/** Android's usual keyboard keeps the last word as a composition, also while it sends Enter. */
export const composeLastWord = (): End =>
  replace(KeyboardEvent.prototype, 'isComposing', { get: () => true });
