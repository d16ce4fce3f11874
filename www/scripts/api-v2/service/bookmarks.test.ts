/*
 * Checks how bookmarks and cases are read and created, using the recorders gate (session 0x1f) and
 * warehouse (0xc) of a demo server. Replies are prepared first, then the service is called, and
 * both the objects handed back and the forms sent are compared. Session ids in the replies must
 * lead back to the recorder objects that the caller passed in.
 */
import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';

const { urls } = KZWEB2;

/**
 * The half second is there on purpose: the form sent further down has to name the whole second,
 * 07:08:09Z.
 */
const start = new Date('2024-03-05T07:08:09.500Z');
const end = new Date('2024-03-05T07:09:09Z');
const van = {
  name: 'Van',
  guid: 'b1',
  start: '2024-03-05T07:08:09Z',
  end: '2024-03-05T07:09:09Z',
  description: '',
  size: 2048,
  case: 'c1',
  items: [{ server: '0x1f', id: 771, type: 0 }],
};

test('a bookmark keeps items of recorders that nobody asked for', async () => {
  const { demo, service, gate } = await startRecorders();
  // No recorder with session 0x99 was passed in. Its item is kept with null for the recorder, so
  // the bookmark doesn't seem smaller than it is.
  const items = [...van.items, { server: '0x99', id: 3, type: 1 }];
  await demo.answer(urls.bookmark, { body: { success: true, bookmarks: [{ ...van, items }] } });

  const [, bookmarks] = await answerOf((callback) => service.getBookmarks(callback, [gate]));

  const found = [new KZWEB2.BookmarkItem(gate, 771, 0), new KZWEB2.BookmarkItem(null, 3, 1)];
  expect(bookmarks).toEqual([
    new KZWEB2.Bookmark('Van', 'b1', new Date(van.start), end, found, '', 2048, 'c1'),
  ]);
});

// The first item travels with the creation itself, so three items need two additions.
test.each([
  { answers: [true, true], errorText: '' },
  { answers: [false, true], errorText: 'Not all items were added to the bookmark.' },
])('a bookmark of three items is created when the last two answer $answers', async (expected) => {
  const { demo, service, gate, warehouse } = await startRecorders();
  await demo.answer(urls.bookmark, { body: { success: true, bookmark: van } });
  // Handed out in the order in which the additions arrive, whichever item each of them carries.
  await demo.answer(urls.bookmarkItems, ...expected.answers.map((success) => ({ body: { success } })));
  const items = [
    new KZWEB2.BookmarkItem(gate, 771, 0),
    new KZWEB2.BookmarkItem(gate, 772, 0),
    new KZWEB2.BookmarkItem(warehouse, 3, 1),
  ];

  const [status, bookmark] = await answerOf<[KZWEB2.ResponseStatus, KZWEB2.Bookmark?]>((callback) =>
    service.createBookmark(callback, new KZWEB2.Bookmark('Van', '', start, end, items)),
  );

  // Even with an item missing the status is a success; the text alone tells the difference.
  expect(status).toEqual(new KZWEB2.ResponseStatus(true, expected.errorText));
  const [creation] = await demo.requests(urls.bookmark);
  expect(creation?.form).toEqual(
    Object.entries({
      s: '0x1f',
      name: 'Van',
      description: '',
      start: van.start,
      end: van.end,
      itemId: '771',
      itemType: '0',
    }),
  );
  // Both are sent at once, and either may be there first.
  const additions = await demo.requests(urls.bookmarkItems);
  // Requests are listed as they arrived, so the index pairs each with its answer. For [false,
  // true] the first to arrive was refused, and the ids expected are 771 and that of the second.
  const added = additions.filter((_, index) => expected.answers[index]);
  const ids = [771, ...added.map(({ form }) => Number(new Map(form).get('id')))];
  expect(bookmark?.guid).toBe('b1');
  expect(new Set(bookmark?.items.map(({ id }) => id))).toEqual(new Set(ids));
  // In both additions `s` is the recorder of the bookmark, while `sessionId` is that of the item:
  // 0xc for the one on warehouse. The case c1 comes from the reply to the creation, as the given
  // bookmark named none.
  expect(additions.map(({ form }) => Object.fromEntries(form))).toEqual(
    expect.arrayContaining([
      { s: '0x1f', guid: 'b1', id: '772', type: '0', sessionId: '0x1f', case: 'c1' },
      { s: '0x1f', guid: 'b1', id: '3', type: '1', sessionId: '0xc', case: 'c1' },
    ]),
  );
});

test('a bookmark without items is not sent', async () => {
  const { demo, service } = await startRecorders();
  const bookmark = new KZWEB2.Bookmark('Van', '', start, end, []);
  const [status] = await answerOf((callback) => service.createBookmark(callback, bookmark));
  expect(status).toEqual(new KZWEB2.ResponseStatus(false, 'A bookmark must have at least one item.'));
  // The failure is found before anything is sent.
  expect(await demo.requests(urls.bookmark)).toEqual([]);
});

test('a case lies on those of the asked recorders that it names', async () => {
  const { demo, service, gate, warehouse } = await startRecorders();
  // Names one recorder that wasn't asked, 0x99, and one that was, 0xc. The case therefore lies on
  // warehouse alone, though gate was asked too.
  const found = { servers: ['0x99', '0xc'], guid: 'c1', name: 'Break-in', description: '', bookmarks: 2 };
  // The first answer is for the list, the second for the creation.
  await demo.answer(
    urls.bookmarkCases,
    { body: { success: true, cases: [found] } },
    { body: { success: true, case: found } },
  );
  const expected = new KZWEB2.Case([warehouse], 'c1', 'Break-in', '', 2);

  const [, cases] = await answerOf((callback) => service.getCases(callback, [gate, warehouse]));
  expect(cases).toEqual([expected]);

  const given = new KZWEB2.Case([gate, warehouse], '', 'Break-in');
  const [, created] = await answerOf((callback) => service.createCase(callback, given));
  expect(created).toEqual(expected);
  // The created case is a new object; the given one isn't filled in.
  expect(given.guid).toBe('');
  const [, creation] = await demo.requests(urls.bookmarkCases);
  // `s` is repeated for each recorder instead of being joined into one value.
  expect(creation?.form).toEqual([
    ['s', '0x1f'],
    ['s', '0xc'],
    ['name', 'Break-in'],
  ]);
});
