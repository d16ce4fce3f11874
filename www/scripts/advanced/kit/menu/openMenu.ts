import { topModal } from '../modal/topModal';
import type { MenuEntries, MenuOptions, MenuPlace } from './entries';
import { Menu } from './Menu';

let current: Menu | undefined;

/** Opens a menu in place of the one that is open. Whoever shows a menu calls `showMenu`, which loads this with the first one. */
export function openMenu(entries: MenuEntries, place: MenuPlace, options: MenuOptions): () => void {
  current?.close();
  const menu = new Menu(entries, place, options, topModal() ?? document.body);
  current = menu;
  return () => menu.close();
}
