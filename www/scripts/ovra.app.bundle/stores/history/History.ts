import { mapValues } from 'es-toolkit';
import { type HistoryItemType, HistoryItemTypes, type UsedItem } from '../../libs/HistoryItemTypes';

const DAY = 24 * 60 * 60 * 1000;

/** Milliseconds. Pruning walks through everything, so it is not done with every use. */
const MIN_PRUNE_INTERVAL = DAY;
/** Milliseconds after which a use is forgotten. */
const MAX_HISTORY_AGE = 10 * DAY;
/** The most uses that count for one item, so that a new favourite can catch up with an old one. */
export const MAX_USE_HISTORY_SIZE = 25;

/** Times are milliseconds since 1970. */
export type HistoryItem = UsedItem & {
  lastUse: number;
  /** The oldest first. */
  useHistory: readonly number[];
};

/** Each list has the item that was used last first. */
export type History = { lastPruneTime: number | undefined } & Record<HistoryItemType, readonly HistoryItem[]>;

export function createHistory(
  lastPruneTime: number | undefined,
  getItems: (itemType: HistoryItemType) => readonly HistoryItem[],
): History {
  return { lastPruneTime, ...mapValues(HistoryItemTypes, getItems) };
}

export const byLastUse = (one: HistoryItem, other: HistoryItem): number => other.lastUse - one.lastUse;

export const byUseCount = (one: HistoryItem, other: HistoryItem): number =>
  other.useHistory.length - one.useHistory.length;

/** Forgets what is too old, if that is due. */
export function prune(history: History, now: number): History {
  const { lastPruneTime = Number.NEGATIVE_INFINITY } = history;
  // It lies ahead where the clock of the device did: nothing would be forgotten until then.
  if (Math.abs(now - lastPruneTime) < MIN_PRUNE_INTERVAL) return history;
  const isRecent = (time: number) => time + MAX_HISTORY_AGE > now;
  return createHistory(now, (itemType) =>
    history[itemType]
      .filter(({ lastUse }) => isRecent(lastUse))
      .map((item) => ({ ...item, useHistory: item.useHistory.filter(isRecent) })),
  );
}

export function addUse(history: History, used: UsedItem, now: number): History {
  const { key, itemId, itemType, deviceId } = used;
  const items = [...history[itemType]];
  const found = items.findIndex(
    (item) => item.key === key && item.itemId === itemId && item.deviceId === deviceId,
  );
  const index = found === -1 ? items.length : found;
  const useHistory = [...(items[index]?.useHistory ?? []), now].slice(-MAX_USE_HISTORY_SIZE);
  items[index] = { ...used, lastUse: now, useHistory };
  return { ...history, [itemType]: items.sort(byLastUse) };
}
