import { Logger } from '../../core/log';
import type { MenuEntries, MenuOptions, MenuPlace } from './entries';

const logger = Logger.getLogger('Menu');

/** Shows a menu, and takes away the one that was open. What draws it loads with the first one. Returns what closes it. */
export function showMenu(entries: MenuEntries, place: MenuPlace, options: MenuOptions = {}): () => void {
  let close: (() => void) | undefined;
  let isWanted = true;
  import('./openMenu').then(
    ({ openMenu }) => {
      if (isWanted) close = openMenu(entries, place, options);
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
