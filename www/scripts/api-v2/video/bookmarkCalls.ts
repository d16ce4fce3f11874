import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, call, confirmed, readConfirmation } from '../request/call';
import { callOwner } from '../request/callOwner';
import { getErrorText } from '../request/errorText';
import { knownOf, needed, readList, recordOf, type Sent, textOf, timeOf } from '../request/reading';
import type { Service } from '../Service';
import { filterBySession, sessionsOf } from '../server/find';
import { caseRecord, readCase } from '../service/cases';
import { Date2IETF } from '../util/dates';
import type { Bookmark, BookmarkItem } from './Bookmark';
import type { Case } from './Case';
import { bookmarkRecord, readBookmark } from './readBookmark';

const explained = { explain: getErrorText };

/** The recorder of each input, named once for each. */
const sessionsOfItems = ({ items }: Bookmark) => items.flatMap(({ server }) => server?.sessionId ?? []);

const caseField = ({ caseId }: Bookmark) => (caseId === null ? {} : { case: caseId });

const changesRecord = recordOf({ name: textOf, description: textOf, start: timeOf, end: timeOf });

export function updateBookmark(bookmark: Bookmark, callback: Callback<[bookmark: Bookmark]>): void {
  const { guid, name, description, start, end, items } = bookmark;
  const data = {
    s: sessionsOfItems(bookmark),
    guid,
    name,
    description,
    start: Date2IETF(start),
    end: Date2IETF(end),
    ...caseField(bookmark),
  };
  const read = confirmed((reply): [Bookmark] => [
    Object.assign(bookmark, knownOf(changesRecord(reply.bookmark))),
  ]);
  const request = { path: urls.bookmark, method: 'PUT', data } as const;
  callOwner(items[0]?.server?.service, request, callback, read, explained);
}

export function deleteBookmark(bookmark: Bookmark, callback: Callback): void {
  const data = { s: sessionsOfItems(bookmark), guid: bookmark.guid, ...caseField(bookmark) };
  const request = { path: urls.bookmark, method: 'DELETE', data } as const;
  callOwner(bookmark.items[0]?.server?.service, request, callback, readConfirmation, explained);
}

export function addBookmarkItem(
  bookmark: Bookmark,
  callback: Callback<[bookmark: Bookmark]>,
  item: BookmarkItem,
): void {
  const { server, id, type } = item;
  const data = {
    s: sessionsOfItems(bookmark),
    guid: bookmark.guid,
    id,
    type,
    sessionId: server?.sessionId,
    ...caseField(bookmark),
  };
  const read = confirmed((): [Bookmark] => {
    bookmark.items.push(item);
    return [bookmark];
  });
  const request = { path: urls.bookmarkItems, method: 'POST', data } as const;
  callOwner(server?.service, request, callback, read, explained);
}

export function deleteBookmarkItem(
  bookmark: Bookmark,
  callback: Callback<[bookmark: Bookmark]>,
  { server, id, type }: BookmarkItem,
): void {
  const own = bookmark.items.find(
    (item) => `${item.id}` === `${id}` && item.type === type && item.server === server,
  );
  if (!own) {
    callback(new ResponseStatus(false, 'Item not removed from bookmark.'));
    return;
  }
  const data = {
    s: own.server?.sessionId,
    guid: bookmark.guid,
    id: own.id,
    type: own.type,
    ...caseField(bookmark),
  };
  const read = confirmed((): [Bookmark] => {
    bookmark.items = bookmark.items.filter((item) => item !== own);
    return [bookmark];
  });
  const request = { path: urls.bookmarkItems, method: 'DELETE', data } as const;
  callOwner(own.server?.service, request, callback, read, explained);
}

export function createCase(
  service: Service,
  callback: Callback<[newCase: Case]>,
  { servers, name, description }: Case,
): void {
  const data = { s: sessionsOf(servers), name, ...(description && { description }) };
  const request = { path: urls.bookmarkCases, method: 'POST', data } as const;
  const read = (reply: Sent): [Case] => [readCase(needed(caseRecord)(reply.case, 'case'), servers)];
  call(service, request, callback, read, explained);
}

export function updateCase(changed: Case, callback: Callback<[changed: Case]>): void {
  const { servers, guid, name, description } = changed;
  const data = { s: sessionsOf(servers), guid, name, description };
  const read = confirmed((reply): [Case] => {
    const { servers, guid, name, description, bookmarks } = caseRecord(reply.case) ?? {};
    const kept = servers && filterBySession(changed.servers, servers);
    return [Object.assign(changed, knownOf({ servers: kept, guid, name, description, count: bookmarks }))];
  });
  const request = { path: urls.bookmarkCases, method: 'PUT', data } as const;
  callOwner(servers[0]?.service, request, callback, read, explained);
}

export function deleteCase({ servers, guid }: Case, callback: Callback): void {
  const data = { s: sessionsOf(servers), guid };
  const request = { path: urls.bookmarkCases, method: 'DELETE', data } as const;
  callOwner(servers[0]?.service, request, callback, readConfirmation, explained);
}

export function getBookmarksOfCase(
  { servers, guid }: Case,
  callback: Callback<[bookmarks: Bookmark[]]>,
): void {
  const read = (reply: Sent): [Bookmark[]] => [
    readList(reply, 'bookmarks', bookmarkRecord).map((bookmark) => readBookmark(bookmark, servers)),
  ];
  const request = { path: urls.bookmark, data: { s: sessionsOf(servers), guid }, rank: 'detail' } as const;
  callOwner(servers[0]?.service, request, callback, read, explained);
}
