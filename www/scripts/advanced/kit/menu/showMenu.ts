import { loadLate, loadPersistently } from '../loadLate';
import type { MenuEntries, MenuOptions, MenuPlace } from './entries';

const load = () => import('./openMenu');

/** Loads what draws menus, for one that has to open without a network, too. */
export const preloadMenu = (): void => void loadPersistently(load, () => true);

/**
 * Shows a menu, and takes away the one that was open. What draws it loads with the first one. Without entries there is none.
 * Returns what closes it.
 */
export function showMenu(
  entries: MenuEntries | Promise<MenuEntries | undefined>,
  place: MenuPlace,
  options: MenuOptions = {},
): () => void {
  let close: (() => void) | undefined;
  let isWanted = true;
  void Promise.all([loadLate(load), entries]).then(([loaded, built]) => {
    if (!isWanted) return;
    if (loaded && built) {
      close = loaded.openMenu(built, place, options);
      return;
    }
    isWanted = false;
    options.onHidden?.();
  });
  return () => {
    if (isWanted && !close) options.onHidden?.();
    isWanted = false;
    close?.();
  };
}
