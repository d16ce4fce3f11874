/*
 * Turns the history into a plain document for storage and back. Writing gives the prune time as
 * ISO text and fixes the order of the lists; reading takes that time as a number or as text and
 * drops items that lack an id or a last use.
 */
import type { HistoryItemType } from '../../libs/HistoryItemTypes';
import { documentsIn, idIn, numberIn, type StoredDocument, textIn } from '../../types/StoredDocument';
import { createHistory, type History, type HistoryItem, MAX_USE_HISTORY_SIZE } from './History';

export function toStoredHistory({ lastPruneTime, ...lists }: History): StoredDocument {
  // Tours stand behind the two kinds of view.
  const { tour, softTrigger, server, service, ...first } = lists;
  const time = lastPruneTime === undefined ? {} : { lastPruneTime: new Date(lastPruneTime).toISOString() };
  return { ...time, ...first, tour, softTrigger, server, service };
}

/** Reads the history back, without what is damaged in it. */
export function readStoredHistory(document: StoredDocument): History {
  // Text that is no date gives NaN, which becomes undefined below; `prune` then counts as due at
  // its next call.
  const time = new Date(numberIn(document, 'lastPruneTime') ?? textIn(document, 'lastPruneTime')).getTime();
  return createHistory(Number.isNaN(time) ? undefined : time, (itemType) =>
    documentsIn(document, itemType).flatMap((item) => readItem(item, itemType) ?? []),
  );
}

function readItem(document: StoredDocument, itemType: HistoryItemType): HistoryItem | undefined {
  const itemId = idIn(document, 'itemId');
  const lastUse = numberIn(document, 'lastUse');
  if (itemId === undefined || lastUse === undefined) return undefined;
  const deviceId = idIn(document, 'deviceId');
  // `Number.isFinite` converts nothing, so a time stored as text is dropped, too.
  const times = Array.isArray(document.useHistory) ? document.useHistory.filter(Number.isFinite) : [];
  return {
    key: textIn(document, 'key'),
    itemId,
    itemType,
    ...(deviceId !== undefined && { deviceId }),
    lastUse,
    useHistory: times.slice(-MAX_USE_HISTORY_SIZE),
  };
}
