import { idOf, listOf, needed, numberOf, type Read, recordOf, textOf, timeOf } from '../request/reading';
import type { Server } from '../Server';
import { findBySession } from '../server/find';
import { Bookmark, BookmarkItem } from './Bookmark';

const itemRecord = recordOf({ server: textOf, id: needed(idOf), type: needed(numberOf) });

export const bookmarkRecord = recordOf({
  name: textOf,
  guid: needed(textOf),
  start: timeOf,
  end: timeOf,
  items: listOf(itemRecord),
  description: textOf,
  size: numberOf,
  case: textOf,
});

/** A bookmark as the web service gives it. Its items know their recorders only by the sessions of those given. */
export function readBookmark(found: Read<typeof bookmarkRecord>, servers: readonly Server[]): Bookmark {
  const { name = '', guid, start = null, end = null, items = [], description, size } = found;
  const inputs = items.map(
    ({ server = '', id, type }) => new BookmarkItem(findBySession(servers, server) ?? null, id, type),
  );
  return new Bookmark(name, guid, start, end, inputs, description, size, found.case);
}
