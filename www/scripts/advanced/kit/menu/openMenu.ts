import { topModal } from '../modal/topModal';
import type { MenuEntries, MenuOptions, MenuPlace } from './entries';
import { Menu } from './Menu';

/** Opens a menu until the signal closes it. Whoever shows a menu calls `showMenu`, which loads this with the first one. */
export function openMenu(
  entries: MenuEntries,
  place: MenuPlace,
  options: MenuOptions,
  until: AbortSignal,
): void {
  const menu = new Menu(entries, place, options, topModal() ?? document.body);
  until.addEventListener('abort', () => menu.close(), { once: true });
}
