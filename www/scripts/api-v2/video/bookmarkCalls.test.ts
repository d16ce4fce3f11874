import { expect, test } from 'vitest';
import { audioIds } from '../../../../demo/site/depot/audioAndTriggers';
import { cameraIds } from '../../../../demo/site/depot/cameras';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import { startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';

const { bookmarkItemTypes, urls } = KZWEB2;

/** The depot and one more recorder, with a case that lies on both. */
async function startCase() {
  const site = await startDepot({ recorders: ['depot', 'warehouse'] });
  const warehouse = new KZWEB2.Server(site.service, 'Warehouse', '12', false);
  const [theft] = await resultsOf<[KZWEB2.Case]>((callback) =>
    site.service.createCase(callback, new KZWEB2.Case([site.depot, warehouse], '', 'Theft')),
  );
  const listBookmarks = async () => {
    const [bookmarks] = await resultsOf<[KZWEB2.Bookmark[]]>((callback) => theft.getBookmarks(callback));
    return bookmarks;
  };
  return { ...site, warehouse, theft, listBookmarks };
}

test('a bookmark of a case is changed, with its inputs on two recorders, and deleted', async () => {
  const { service, depot, warehouse, theft, listBookmarks, sentTo } = await startCase();
  const [start, end] = [new Date('2024-03-05T07:08:09Z'), new Date('2024-03-05T07:09:09Z')];
  const gate = new KZWEB2.BookmarkItem(depot, `${cameraIds.mainGate}`, bookmarkItemTypes.camera);
  const yard = new KZWEB2.BookmarkItem(depot, `${audioIds.yard}`, bookmarkItemTypes.audio);
  const hall = new KZWEB2.BookmarkItem(warehouse, '771', bookmarkItemTypes.camera);
  const given = new KZWEB2.Bookmark('Van', '', start, end, [gate], '', 0, theft.guid);
  const [bookmark] = await resultsOf<[KZWEB2.Bookmark]>((callback) =>
    service.createBookmark(callback, given),
  );

  await resultsOf((callback) => bookmark.addItem(callback, yard));
  await resultsOf((callback) => bookmark.addItem(callback, hall));
  await resultsOf((callback) => bookmark.deleteItem(callback, yard));
  bookmark.name = 'Größe & Co';
  bookmark.end = new Date(end.getTime() + 60_000);
  await resultsOf((callback) => bookmark.update(callback));

  expect(await listBookmarks()).toMatchObject([
    { guid: bookmark.guid, name: 'Größe & Co', start, end: bookmark.end, items: [gate, hall] },
  ]);
  expect(bookmark.items).toEqual([gate, hall]);
  const id = `guid=${bookmark.guid}`;
  const inCase = `case=${theft.guid}`;
  expect(await sentTo(urls.bookmarkItems)).toEqual([
    `POST s=2&${id}&id=${yard.id}&type=1&sessionId=2&${inCase}`,
    `POST s=2&s=2&${id}&id=771&type=0&sessionId=12&${inCase}`,
    `DELETE s=2&${id}&id=${yard.id}&type=1&${inCase}`,
  ]);

  await resultsOf((callback) => bookmark.deleteBookmark(callback));
  expect(await listBookmarks()).toEqual([]);
});

test('a case is changed where it lies, and deleted', async () => {
  const { demo, service, depot, warehouse, theft } = await startCase();
  theft.name = 'Theft of pallets';
  await resultsOf((callback) => theft.update(callback));
  const listCases = async () => {
    const [cases] = await resultsOf<[KZWEB2.Case[]]>((callback) =>
      service.getCases(callback, [depot, warehouse]),
    );
    return cases.filter(({ guid }) => guid === theft.guid);
  };
  expect(await listCases()).toMatchObject([
    { name: 'Theft of pallets', servers: [{ id: '2' }, { id: '12' }] },
  ]);

  const left = { servers: ['12'], guid: theft.guid, name: 'Theft', bookmarks: 3 };
  await demo.answer({ path: urls.bookmarkCases, method: 'PUT' }, { body: { success: true, case: left } });
  await resultsOf((callback) => theft.update(callback));
  expect(theft).toEqual(new KZWEB2.Case([warehouse], theft.guid, 'Theft', '', 3));

  theft.servers = [depot, warehouse];
  await resultsOf((callback) => theft.deleteCase(callback));
  expect(await listCases()).toEqual([]);
});

test('what has no recorder, or an item that a bookmark does not hold, fails without a request', async () => {
  const { demo, service, depot } = await startCase();
  await demo.forgetRequests();
  const [now, lost] = [new Date(), new KZWEB2.BookmarkItem(null, 771, 0)];
  const sameNumber = new KZWEB2.Server(service, 'Harbour Depot', '2', false);
  const bookmark = new KZWEB2.Bookmark('Van', 'b1', now, now, [new KZWEB2.BookmarkItem(depot, 771, 0)]);
  const unaddressed = new KZWEB2.Bookmark('Van', 'b1', now, now, [lost]);
  type Ask = (callback: (status: KZWEB2.ResponseStatus) => void) => void;
  const failures: [errorText: string, ask: Ask][] = [
    ['An error occurred.', (callback) => unaddressed.update(callback)],
    ['An error occurred.', (callback) => unaddressed.deleteBookmark(callback)],
    ['An error occurred.', (callback) => unaddressed.deleteItem(callback, lost)],
    ['An error occurred.', (callback) => bookmark.addItem(callback, lost)],
    ['An error occurred.', (callback) => new KZWEB2.Case([], 'c1').update(callback)],
    ['An error occurred.', (callback) => new KZWEB2.Case([], 'c1').getBookmarks(callback)],
    [
      'Item not removed from bookmark.',
      (callback) => bookmark.deleteItem(callback, new KZWEB2.BookmarkItem(sameNumber, 771, 0)),
    ],
  ];
  for (const [errorText, ask] of failures) {
    expect(await answerOf(ask)).toEqual([new KZWEB2.ResponseStatus(false, errorText)]);
  }
  expect(await demo.requests()).toEqual([]);
});
