import { Logger } from '../../core/log';
import type { MenuEntries, MenuOptions, MenuPlace } from './entries';

const logger = Logger.getLogger('Menu');

/** Shows a menu, and takes away the one that was open. What draws it loads with the first one. Returns what closes it. */
export function showMenu(
  entries: MenuEntries | Promise<MenuEntries>,
  place: MenuPlace,
  options: MenuOptions = {},
): () => void {
  let close: (() => void) | undefined;
  let isWanted = true;
  Promise.all([import('./openMenu'), entries]).then(
    ([{ openMenu }, built]) => {
      if (isWanted) close = openMenu(built, place, options);
    },
    (error: unknown) => {
      logger.error('Menus could not be loaded.', error);
      if (isWanted) options.onHidden?.();
      isWanted = false;
    },
  );
  return () => {
    if (isWanted && !close) options.onHidden?.();
    isWanted = false;
    close?.();
  };
}
