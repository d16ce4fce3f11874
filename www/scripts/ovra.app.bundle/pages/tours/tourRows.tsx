/*
 * Translates the listed tours and folders into rows of the tree and decides which component draws
 * and searches each. A folder is converted with its children, so one call covers a whole branch.
 */
import type * as KZWEB2 from '../../../api-v2';
import type { ListEntry } from '../../common/list/ListEntry';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import TourStore from '../../stores/TourStore';
import { ToursListItemFolder } from './ToursListItemFolder';
import { ToursListItemTour } from './ToursListItemTour';
import type { ListedFolder, ListedTour } from './tourSelections';

type FolderRow = ListEntry<{ source: KZWEB2.TourFolder; items: readonly ListedTour['item'][] }>;
type TourRow = ListEntry<{ source: KZWEB2.Tour }>;

/** The row of a tour or a folder. Its key means the same in every run, as no folder's id does. */
export function toRow(listed: ListedTour): FolderRow | TourRow {
  // The presence of children tells a folder from a tour; an empty folder has an empty array, which
  // is truthy, and so stays a folder.
  if (!listed.children) {
    const { item: source } = listed;
    // The prefixes keep the keys of tours and folders apart, even if a row key and a path are
    // equal.
    return { key: `tour-${TourStore.getTree().getRowKey(source)}`, content: drawTour, source };
  }
  const { item: source, path, children } = listed;
  return {
    key: `folder-${path}`,
    content: renderTourFolder,
    source,
    items: getItems(listed),
    children: children.map(toRow),
  };
}

/** Whether the row shows a text. */
export const containsText = (listed: ListedTour, text: string): boolean =>
  listed.children
    ? ToursListItemFolder.containsText({ folder: listed.item, items: getItems(listed) }, text)
    : ToursListItemTour.containsText({ tour: listed.item }, text);

/**
 * Unwraps the direct children, which is all that a folder's summary counts; what lies deeper isn't
 * included.
 */
const getItems = ({ children }: ListedFolder) => children.map(({ item }) => item);

/**
 * Kept outside toRow, so that each conversion hands out the same function and not a new one per
 * row.
 */
const renderTourFolder: FolderRow['content'] = ({ key, source, items }, listId, isExpanded) => (
  <ToursListItemFolder folder={source} items={items} id={key} listId={listId} isExpanded={isExpanded} />
);
/**
 * Tours started from this list run in the panel group of the live page.
 */
const drawTour: TourRow['content'] = ({ source }) => (
  <ToursListItemTour tour={source} panelGroupId={PanelGroupTypes.live} />
);
