import { foldLetters } from '@brinmoor/localization/foldLetters';
import { useDeferredValue, useEffect, useRef, useState } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import { type ListOption, ListTypes } from '../../libs/ListTypes';
import type { ListSortType } from '../../libs/SortUtils';
import { useStores } from '../../libs/useStores';
import { findPeerInUse } from '../../stores/aggregators/fetchProgress';
import { follow } from '../../stores/aggregators/follow';
import { stateContainer } from '../../stores/container';
import { expandListItems, getListFilter, getListSort } from '../../stores/container/list';
import { useContainer } from '../../stores/container/useContainer';
import UiStateStore from '../../stores/UiStateStore';
import type { Peer } from '../../types/Peer';
import { getServerKey } from '../../types/StoreUtils';

/* What nearly every list does with its items. */

export type ListState = {
  /** As typed: it is neither trimmed nor a pattern. */
  filterText: string;
  sort: ListSortType;
  /** One of `ListTypes`, the key of a recorder, or a choice of the list's own. */
  selection: string;
};

/** What the user has chosen for a list. A letter stands in the filter at once, also where the rows take longer. */
export function useListState(id: string): ListState {
  return {
    filterText: useDeferredValue(useContainer((state) => getListFilter(state, id))),
    sort: useContainer((state) => getListSort(state, id)),
    selection: useStores(() => getSelection(id)),
  };
}

export const getSelection = (id: string): string => UiStateStore.getListSelection(id) ?? ListTypes.all;

/** Whether a row that shows these fields shows the text, be it across two of them. */
export const matchesText = (fields: readonly string[], text: string): boolean =>
  foldLetters(fields.join(' ')).includes(foldLetters(text));

/**
 * Filters items at every depth. One that matches keeps all its children. Another stays for the sake of those that
 * match, and with these alone.
 *
 * @param withChildren makes a new item of one that loses some of its children
 */
export function filterTree<Item extends { readonly children?: readonly Item[] }>(
  items: readonly Item[],
  matches: (item: Item) => boolean,
  withChildren: (item: Item, children: readonly Item[]) => Item,
): readonly Item[] {
  return items.flatMap((item) => {
    if (matches(item)) return item;
    const children = filterTree(item.children ?? [], matches, withChildren);
    if (children.length === 0) return [];
    const isWhole = item.children?.every((child, index) => child === children[index]);
    return isWhole ? item : withChildren(item, children);
  });
}

/** Opens rows whenever the user types a filter text, or when there are others. What the user closes stays closed. */
export function useExpandWhileFiltering(id: string, keys: readonly string[]): void {
  const filterText = useContainer((state) => getListFilter(state, id));
  const [known, setKnown] = useState(keys);
  if (!isSameSet(known, keys)) setKnown(keys);
  useEffect(() => {
    if (filterText) stateContainer.dispatch(expandListItems(id, known));
  }, [id, filterText, known]);
}

/**
 * Opens the row below which all else lies: nobody comes for its name alone. What the user closes stays closed.
 *
 * @param keys of the rows that can be opened
 */
export function useOpenOnlyRow(id: string, keys: readonly string[]): void {
  const isDone = useRef(false);
  useEffect(() => {
    if (isDone.current || keys.length === 0) return;
    isDone.current = true;
    if (keys.length === 1) stateContainer.dispatch(expandListItems(id, keys));
  }, [id, keys]);
}

/** In another order they are the same ones. */
function isSameSet(one: readonly string[], other: readonly string[]): boolean {
  if (one === other) return true;
  const keys = new Set(one);
  return one.length === other.length && other.every((key) => keys.has(key));
}

/** An entry of the selection menu for each recorder. */
export const serverSelections = (servers: readonly KZWEB2.Server[]): ListOption[] =>
  servers.map((server) => toOption(getServerKey(server), server));

/** The entry of the recorder that the user has chosen for a list, which may be out of reach now. */
export function getChosenServer(id: string): ListOption | undefined {
  const key = getSelection(id);
  const peer = findPeerInUse(key);
  return peer && toOption(key, peer);
}

function toOption(key: string, peer: Peer): ListOption {
  const { name } = follow(peer);
  return { key, display: name ? { given: name } : KZ.N_('Without a name') };
}

/**
 * The items of the chosen recorder, or all of them when the choice is none that is in use. One that is out of reach stays the
 * choice: another recorder's items in its place might be taken for its own.
 */
export function narrowToServer<Item>(
  items: readonly Item[],
  selection: string,
  serverKeyOf: (item: Item) => string,
): readonly Item[] {
  return findPeerInUse(selection) ? items.filter((item) => serverKeyOf(item) === selection) : items;
}
