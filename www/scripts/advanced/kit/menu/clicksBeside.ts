type Listener = (click: MouseEvent) => void;

const listeners = new Set<Listener>();

/**
 * Hears of each click beside an open menu, whichever menu that is, before it closes the menu. Nothing beneath gets that click.
 */
export function onClickBesideMenu(listener: Listener, signal?: AbortSignal): void {
  if (signal?.aborted) return;
  listeners.add(listener);
  signal?.addEventListener('abort', () => listeners.delete(listener), { once: true });
}

/** For the menus themselves. */
export function tellClickBeside(click: MouseEvent): void {
  for (const listener of listeners) listener(click);
}
