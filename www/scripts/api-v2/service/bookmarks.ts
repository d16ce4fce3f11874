/*
 * Lists the bookmarks of recorders, and creates new ones in two stages. A creation sends the first
 * item along with the bookmark's own data; once the reply has given the bookmark its guid, the
 * other items are added to it side by side. The callback is answered once, after the last addition
 * has been answered.
 */
import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { ask, type Callback, call } from '../request/call';
import { getErrorText } from '../request/errorText';
import { needed, readList, type Sent } from '../request/reading';
import type { Server } from '../Server';
import type { Service } from '../Service';
import { sessionsOf } from '../server/find';
import { Date2IETF } from '../util/dates';
import type { Bookmark, BookmarkItem } from '../video';
import { bookmarkRecord, readBookmark } from '../video/readBookmark';

export function getBookmarks(
  service: Service,
  callback: Callback<[Bookmark[]]>,
  servers: readonly Server[],
): void {
  // The recorders are passed on so that items can point to these same objects instead of bare
  // session ids.
  const read = (reply: Sent): [Bookmark[]] => [
    readList(reply, 'bookmarks', bookmarkRecord).map((bookmark) => readBookmark(bookmark, servers)),
  ];
  const request = { path: urls.bookmark, data: { s: sessionsOf(servers) } };
  ask(service, request, callback, read, { explain: getErrorText });
}

/** The web service creates a bookmark with one item; the others are added to it afterwards. */
export function createBookmark(
  service: Service,
  callback: Callback<[Bookmark]>,
  { name, description, start, end, items, caseId }: Bookmark,
): void {
  const [first, ...others] = items;
  if (!first) {
    callback(new ResponseStatus(false, 'A bookmark must have at least one item.'));
    return;
  }
  // The request goes to the recorder of the first item, even if others lie elsewhere. `case` is
  // left out altogether when the bookmark belongs to none.
  const data = {
    s: first.server?.sessionId,
    name,
    description,
    start: Date2IETF(start),
    end: Date2IETF(end),
    itemId: first.id,
    itemType: first.type,
    ...(caseId !== null && { case: caseId }),
  };
  // Items without a recorder add nothing here, and a recorder with several items occurs several
  // times: gate, gate, warehouse for two items on gate and one on warehouse.
  const servers = items.flatMap(({ server }) => server ?? []);
  const read = ({ bookmark }: Sent): [Bookmark] => [
    readBookmark(needed(bookmarkRecord)(bookmark, 'bookmark'), servers),
  ];
  // The status of a successful creation is dropped, since `addItems` reports one that covers the
  // other items too.
  const onCreated: Callback<[Bookmark]> = (status, bookmark) => {
    if (bookmark) addItems(bookmark, others, callback);
    else callback(status);
  };
  call(service, { path: urls.bookmark, method: 'POST', data }, onCreated, read, { explain: getErrorText });
}

/** A bookmark that lacks some of its items is still a success: it exists, and can be completed. */
async function addItems(
  bookmark: Bookmark,
  items: readonly BookmarkItem[],
  callback: Callback<[Bookmark]>,
): Promise<void> {
  // A refused addition resolves to false instead of rejecting, so one failure doesn't cut short
  // the wait for the rest. With no further items the list is empty and the callback follows right
  // away.
  const added = await Promise.all(
    items.map((item) => new Promise((answer) => bookmark.addItem(({ success }) => answer(success), item))),
  );
  const errorText = added.includes(false) ? 'Not all items were added to the bookmark.' : '';
  callback(new ResponseStatus(true, errorText), bookmark);
}
