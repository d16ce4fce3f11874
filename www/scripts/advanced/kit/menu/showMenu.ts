import { subscribe } from '../../core/bus';
import { loadLate, loadPersistently } from '../loadLate';
import type { MenuEntries, MenuOptions, MenuPlace } from './entries';

const load = () => import('./openMenu');

/** Loads what draws menus, for one that has to open without a network, too. */
export const preloadMenu = (): void => void loadPersistently(load);

/** Closes the menu that was asked for last, or withdraws it where it is still to come. */
let closeLast = () => {};

/**
 * Shows a menu in place of the one that was asked for before. What draws it loads with the first one. Without entries there is
 * none. Whatever closes it also withdraws it while it is still to come, and so does a change of the mode: what the user has
 * pointed at has left the screen.
 * @returns closes it
 */
export function showMenu(
  entries: MenuEntries | Promise<MenuEntries | undefined>,
  place: MenuPlace,
  options: MenuOptions = {},
): () => void {
  closeLast();
  const ending = new AbortController();
  const { signal } = ending;
  const close = () => {
    if (signal.aborted) return;
    ending.abort();
    options.onHidden?.();
  };
  closeLast = close;
  if (!options.outlivesMode) subscribe('modeChange', close, signal);
  void Promise.all([loadLate(load), entries]).then(([loaded, built]) => {
    if (signal.aborted) return;
    if (loaded && built) loaded.openMenu(built, place, { ...options, onHidden: close }, signal);
    else close();
  });
  return close;
}
