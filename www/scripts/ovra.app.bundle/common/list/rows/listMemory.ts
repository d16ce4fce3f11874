import { range, sumBy } from 'es-toolkit';
import ApplicationActions from '../../../actions/ApplicationActions';
import { appFlux } from '../../../libs/appFlux';
import type { OpenRow } from './listOpenRows';

/** What a list remembers while the application runs, whether it is shown or not. Lengths are in pixels. */
export type ListMemory = {
  /** The height of each row that was drawn and is still in the list, by the row's id. */
  heights: ReadonlyMap<string, number>;
  /** The height to expect of a row that hasn't been drawn yet. Unknown until some have been. */
  usualHeight?: number;
  place?: {
    /** The first row on screen, and how much of it has been scrolled away. */
    readonly id: string;
    readonly offset: number;
    /** Names what the list showed then. */
    readonly view: string;
  };
};

const memories = new Map<string, ListMemory>();
appFlux.listenTo(ApplicationActions.resetAllData, () => memories.clear());

export function recall(listId: string): ListMemory {
  const known = memories.get(listId);
  if (known) return known;
  const memory: ListMemory = { heights: new Map() };
  memories.set(listId, memory);
  return memory;
}

/** How far the rows above the place that the user has left reach, and so where to scroll; nothing without a place. */
export function findPlace(
  { place }: ListMemory,
  rows: readonly OpenRow[],
  view: string,
  heightOf: (index: number) => number,
): number | undefined {
  const index = place?.view === view ? rows.findIndex(({ id }) => id === place.id) : -1;
  if (!place || index === -1) return undefined;
  return sumBy(range(index), heightOf) + place.offset;
}
