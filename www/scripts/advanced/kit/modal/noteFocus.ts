import { topModal } from './topModal';

/** For each open dialog, where the focus goes when it is closed: the nearest of these that can still take it. */
const places = new WeakMap<Element, readonly HTMLElement[]>();

/**
 * Notes what has the focus when a dialog opens. What it returns gives it back, which the browser does only as long as that
 * very element is there: a dialog that was opened from another one may be closed after it.
 */
export function noteFocus(dialog: HTMLDialogElement): () => void {
  const beneath = topModal();
  const { activeElement } = document;
  const own = activeElement instanceof HTMLElement && activeElement !== document.body ? [activeElement] : [];
  const all = [...own, ...(beneath ? [beneath, ...(places.get(beneath) ?? [])] : [])];
  places.set(dialog, all);
  return () => {
    for (const place of all) {
      place.focus({ preventScroll: true });
      if (document.activeElement === place) return;
    }
  };
}
