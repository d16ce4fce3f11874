/*
 * Answers requests about bookmarks, the items in them and the cases that group them, by changing
 * lists that the recorders hold. A request is turned into visitors, each a session with its
 * recorder, and those whose group may not search cases are dropped or refused. findBookmark and
 * findCase look for the GUID among the rest, and the describe functions turn stored objects into
 * replies. A case created on several recorders is one shared object, so cases are compared by
 * identity and a new name shows on each holder at once.
 */
import { randomUUID } from 'node:crypto';
import { readUtcText, toUtcText } from '../dates';
import { byMethod, type DemoRequest, type RouteTable, succeed } from '../http';
import { notPermitted, Refusal } from '../Refusal';
import { maySearch } from '../rights';
import type { Site } from '../Site';
import type { Bookmark, Case } from '../site/incidents';
import { enter, referenceTo, type Visitor, visitorOf, visitorsOf } from '../visitors';

/** What the recordings of one camera take. */
const KILOBYTES_A_SECOND = 250;

/** Marked stretches of recordings, and the cases that hold them. */
export const bookmarkRoutes = (site: Site): RouteTable => ({
  bookmark: byMethod({
    GET: (request) => {
      const visitors = visitorsOf(site, request).filter(mayOpenCases);
      const ofCase = request.data.get('guid');
      // The holder goes along with its bookmarks, because an item that names no recorder lies on
      // the one that keeps the bookmark.
      const bookmarks = visitors.flatMap((holder) =>
        holder.recorder.bookmarks
          .filter((bookmark) => ofCase === null || bookmark.case === ofCase)
          .map((bookmark) => describeBookmark(bookmark, holder, visitors)),
      );
      return succeed({ bookmarks });
    },

    POST: (request) => {
      const { data } = request;
      const visitor = visitorOf(site, request);
      if (!mayOpenCases(visitor)) throw notPermitted();
      const bookmark: Bookmark = {
        guid: randomUUID(),
        name: data.get('name') ?? '',
        description: data.get('description') ?? '',
        start: readUtcText(data.get('start')),
        end: readUtcText(data.get('end')),
        case: data.get('case'),
        items: [readItem(data, 'itemId', 'itemType')],
      };
      // The first item is stored without a recorder; describeBookmark and the removal of items
      // fill in the holder's id.
      visitor.recorder.bookmarks.push(bookmark);
      return succeed({ bookmark: describeBookmark(bookmark, visitor, [visitor]) });
    },

    PUT: (request) => {
      const { data } = request;
      const { bookmark, holder, visitors } = findBookmark(site, request);
      // A name or description that the request leaves out becomes empty, and a case left out
      // becomes null. GUID and items stay as they are.
      Object.assign(bookmark, {
        name: data.get('name') ?? '',
        description: data.get('description') ?? '',
        start: readUtcText(data.get('start')),
        end: readUtcText(data.get('end')),
        case: data.get('case'),
      });
      return succeed({ bookmark: describeBookmark(bookmark, holder, visitors) });
    },

    DELETE: (request) => {
      const { bookmark, holder } = findBookmark(site, request);
      const { recorder } = holder;
      recorder.bookmarks = recorder.bookmarks.filter((other) => other !== bookmark);
      return succeed();
    },
  }),

  bookmarkItems: byMethod({
    POST: (request) => {
      const { data } = request;
      const { bookmark } = findBookmark(site, request);
      // The session given here decides on which recorder the item lies, and its id is stored
      // because the bookmark may be kept on another.
      const { recorder } = enter(site, data.get('sessionId') ?? '');
      bookmark.items.push({ ...readItem(data, 'id', 'type'), recorder: recorder.id });
      return succeed();
    },

    // Only the recorder of the item is named, which needn't be the one that keeps the bookmark.
    DELETE: (request) => {
      const { id, type } = readItem(request.data, 'id', 'type');
      const visitor = visitorOf(site, request);
      if (!mayOpenCases(visitor)) throw notPermitted();
      for (const { id: holder, bookmarks } of site.recorders) {
        const bookmark = bookmarks.find(({ guid }) => guid === request.data.get('guid'));
        // For a bookmark on recorder 1 and a visitor of recorder 12, an item without a recorder
        // counts as 1 and doesn't match, while one that was added for 12 does.
        const item = bookmark?.items.find(
          ({ recorder = holder, ...other }) =>
            recorder === visitor.recorder.id && other.id === id && other.type === type,
        );
        if (!bookmark || !item) continue;
        // Comparing by identity takes out one item, even if an equal one was added as well.
        bookmark.items = bookmark.items.filter((other) => other !== item);
        return succeed();
      }
      throw new Refusal('Unknown item');
    },
  }),

  bookmarkCases: byMethod({
    GET: (request) => {
      const visitors = visitorsOf(site, request).filter(mayOpenCases);
      // Recorders that share a case hold the same object, so the set keeps it once.
      const cases = new Set(visitors.flatMap(({ recorder }) => recorder.cases));
      return succeed({ cases: [...cases].map((opened) => describeCase(opened, visitors)) });
    },

    POST: (request) => {
      const { data } = request;
      const visitors = visitorsOf(site, request);
      // every() is true for an empty list, hence the check of the length. A single recorder
      // without the right refuses the whole request, before anything is stored.
      if (!visitors.length || !visitors.every(mayOpenCases)) throw notPermitted();
      const created: Case = {
        guid: randomUUID(),
        name: data.get('name') ?? '',
        description: data.get('description') ?? '',
      };
      for (const { recorder } of visitors) recorder.cases.push(created);
      return succeed({ case: describeCase(created, visitors) });
    },

    PUT: (request) => {
      const { changed, visitors } = findCase(site, request);
      changed.name = request.data.get('name') ?? '';
      changed.description = request.data.get('description') ?? '';
      return succeed({ case: describeCase(changed, visitors) });
    },

    // The bookmarks stay, and belong to no case any more.
    DELETE: (request) => {
      const { changed, visitors } = findCase(site, request);
      // Only the visitors' recorders are gone through: another one that holds the case keeps it,
      // together with its bookmarks' reference to it.
      for (const { recorder } of visitors) {
        recorder.cases = recorder.cases.filter((other) => other !== changed);
        for (const bookmark of recorder.bookmarks) {
          if (bookmark.case === changed.guid) bookmark.case = null;
        }
      }
      return succeed();
    },
  }),
});

/** The bookmark that a request names, and the recorder that keeps it. */
function findBookmark(site: Site, request: DemoRequest) {
  const visitors = visitorsOf(site, request).filter(mayOpenCases);
  for (const holder of visitors) {
    const bookmark = holder.recorder.bookmarks.find(({ guid }) => guid === request.data.get('guid'));
    if (bookmark) return { bookmark, holder, visitors };
  }
  throw new Refusal('Unknown bookmark');
}

function findCase(site: Site, request: DemoRequest) {
  const visitors = visitorsOf(site, request).filter(mayOpenCases);
  const changed = visitors
    .flatMap(({ recorder }) => recorder.cases)
    .find(({ guid }) => guid === request.data.get('guid'));
  if (!changed) throw new Refusal('Unknown case');
  return { changed, visitors };
}

const mayOpenCases = ({ group }: Visitor) => maySearch(group, 'cases');

function readItem(data: URLSearchParams, idName: string, typeName: string) {
  const id = data.get(idName);
  // A missing or empty id is refused, but "0" passes, as it is a text that isn't empty. A missing
  // type becomes 0, since Number(null) is 0.
  if (!id) throw new Refusal('No item given');
  return { id: Number(id), type: Number(data.get(typeName)) };
}

function describeBookmark(
  { start, end, items, ...bookmark }: Bookmark,
  holder: Visitor,
  visitors: readonly Visitor[],
) {
  // The range counts once for each item: a minute with two items gives 60 * 2 * 250 = 30000
  // kilobytes.
  const seconds = (end.getTime() - start.getTime()) / 1000;
  return {
    ...bookmark,
    start: toUtcText(start),
    end: toUtcText(end),
    size: Math.round(seconds * items.length * KILOBYTES_A_SECOND),
    items: items.map(({ recorder = holder.recorder.id, id, type }) => ({
      server: referenceTo(recorder, visitors),
      id: `${id}`,
      type,
    })),
  };
}

const describeCase = (opened: Case, visitors: readonly Visitor[]) => {
  // This looks for the object itself, so a mere copy with the same GUID wouldn't count. Bookmarks
  // are matched by GUID instead, which is what they store of a case.
  const holders = visitors.filter(({ recorder }) => recorder.cases.includes(opened));
  const bookmarks = holders.flatMap(({ recorder }) => recorder.bookmarks);
  return {
    ...opened,
    servers: holders.map(({ s }) => s),
    bookmarks: bookmarks.filter(({ case: guid }) => guid === opened.guid).length,
  };
};
