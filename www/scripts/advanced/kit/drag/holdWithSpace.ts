import { loadLate } from '../loadLate';
import type { Cargo } from './Cargo';
import { isSpace } from './isSpace';

/** What the user has picked up with the space bar, until it is dropped or put back. */
let held: { readonly element: Element; readonly over: AbortController } | undefined;

/** Ends it without a drop. */
export const putBack = (): void => held?.over.abort();

/**
 * Drags by keyboard: the space bar picks up what has the focus, and on a drop target it drops what was picked up. Escape puts
 * it back, and so does the space bar where it was picked up.
 * @param load finds what can be dragged with an element
 */
export function holdWithSpace(
  source: HTMLElement,
  load: (pressed: Element) => { cargo: Cargo; element: HTMLElement } | undefined,
  signal?: AbortSignal,
): void {
  const onKeyDown = (event: KeyboardEvent) => {
    if (!isSpace(event) || !(event.target instanceof Element)) return;
    const loaded = load(event.target);
    if (loaded?.element !== event.target) return; // a button in it, perhaps, which has a use for the space bar itself
    event.preventDefault();
    const { cargo, element } = loaded;
    const isBack = held?.element === element && !held.over.signal.aborted;
    putBack();
    if (isBack) return;
    const over = new AbortController();
    held = { element, over };
    void loadLate(() => import('./hold')).then((late) => late?.hold(cargo, element, over));
  };
  source.addEventListener('keydown', onKeyDown, { signal });
}
