/*
 * Turns the gathered views and folders into list rows, and answers the filter for them. Both
 * exported functions tell the kinds apart in the same order: children mark a folder, the View
 * class marks a recorder's view, and what remains is a view of this device. Folders are converted
 * recursively, so one call covers a whole branch.
 */
import * as KZWEB2 from '../../../api-v2';
import type { ListEntry } from '../../common/list/ListEntry';
import ViewStore from '../../stores/ViewStore';
import type { ClientView } from '../../types/ClientView';
import { ClientViewItem } from './ClientViewItem';
import { FolderItem } from './FolderItem';
import { ViewItem } from './ViewItem';
import type { ListedFolder, ListedView } from './viewSelections';

type FolderRow = ListEntry<{ source: KZWEB2.ViewFolder; items: readonly ListedView['item'][] }>;
type ViewRow = ListEntry<{ source: KZWEB2.View }>;
type ClientViewRow = ListEntry<{ source: ClientView }>;

/** The row of a view or a folder. Its key means the same in every run, as no folder's id does. */
export function toRow(listed: ListedView): FolderRow | ViewRow | ClientViewRow {
  // An empty array is truthy, so a folder without children still becomes a folder row.
  if (listed.children) {
    const { item: source, path, children } = listed;
    return {
      key: `folder-${path}`,
      content: drawFolder,
      source,
      items: getItems(listed),
      children: children.map(toRow),
    };
  }
  const { item: source } = listed;
  // The prefixes keep the kinds apart, so a client view and a folder of the same name don't end up
  // with the same key.
  return source instanceof KZWEB2.View
    ? { key: `view-${ViewStore.getTree().getRowKey(source)}`, content: drawView, source }
    : { key: `clientview-${source.name}`, content: drawClientView, source };
}

/** Whether the row shows a text. */
export function containsText(listed: ListedView, text: string): boolean {
  if (listed.children) return FolderItem.containsText({ folder: listed.item, items: getItems(listed) }, text);
  const { item: view } = listed;
  return view instanceof KZWEB2.View
    ? ViewItem.containsText({ view }, text)
    : ClientViewItem.containsText({ view }, text);
}

/**
 * Takes the direct children only; a folder among them counts as one item, whatever it holds.
 */
const getItems = ({ children }: ListedFolder) => children.map(({ item }) => item);

const drawFolder: FolderRow['content'] = ({ key, source, items }, listId, isExpanded) => (
  <FolderItem folder={source} items={items} id={key} listId={listId} isExpanded={isExpanded} />
);
const drawView: ViewRow['content'] = ({ source }) => <ViewItem view={source} />;
const drawClientView: ClientViewRow['content'] = ({ source }) => <ClientViewItem view={source} />;
