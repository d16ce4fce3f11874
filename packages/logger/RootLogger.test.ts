/*
 * Drives the root logger by its public methods and reads back what IndexedDB and local storage
 * have kept. Reading first writes the waiting records, so a test needn't sit out the write delay
 * of the logger it reads from. A second RootLogger with the same storage name plays the restart.
 * Otherwise names are fresh, so that neither records nor a level pass from one test to another.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { LogLevel, RootLogger } from '.';

/** A name for storage that no other test has used. */
const newStorage = () => `test-${crypto.randomUUID()}`;

/**
 * Values come back as the text made when they were logged: info(5) reads '5'.
 */
const valuesOf = async (root: RootLogger) => (await root.getRecords()).records.map(({ values }) => values[0]);

test('a chosen level holds for every logger at once, and after a restart', async () => {
  const storage = newStorage();
  const root = new RootLogger('Application', { storage });
  // Both exist before the level changes. They hold none themselves, so the root's new level counts
  // from their next call.
  const [doors, gates] = [root.getLogger('Doors'), root.getLogger('Gates')];
  doors.debug('too detailed at first');
  doors.info('opened');
  root.setLevel(LogLevel.WARN);
  doors.info('too detailed now');
  gates.warn('forced');
  root.error('failed');

  expect(await valuesOf(root)).toEqual(['opened', 'forced', 'failed']);
  expect(new RootLogger('Application', { storage }).getLevel()).toBe(LogLevel.WARN);
});

test('the latest records stay over a restart, until they are cleared', async () => {
  const options = { storage: newStorage(), limit: 3 };
  const first = new RootLogger('Application', options);
  // With a limit of 3, the fourth call pushes the first out of the waiting list before anything is
  // written.
  for (const step of [1, 2, 3, 4]) first.info(step);

  const second = new RootLogger('Application', options);
  // The first logger writes only after its delay, and the second can't hurry it, hence the
  // polling.
  await expect.poll(() => valuesOf(second)).toEqual(['2', '3', '4']);
  second.info(5);
  // The second logger has written nothing yet, so its last key is 0 and the bound 0 + 1 - 3 = -2
  // deletes nothing. Four records lie in the database, and readAll cuts them to three.
  expect(await valuesOf(second)).toEqual(['3', '4', '5']);

  // This one is still waiting when reset is called, so clearing the database alone would let it be
  // written afterwards.
  second.info('not written yet');
  await second.reset();
  second.info(6);
  expect(await valuesOf(second)).toEqual(['6']);
});

test('logging goes on while the database fails, and nothing is lost when it comes back', async () => {
  const root = new RootLogger('Application', { storage: newStorage() });
  const open = vi.spyOn(indexedDB, 'open').mockImplementation(() => {
    throw new Error('No database');
  });
  root.info('before');
  // The database fails before the waiting list is taken, so 'before' stays in it and is written
  // ahead of 'after' later.
  await expect(root.getRecords()).rejects.toThrow('No database');

  open.mockRestore();
  root.info('after');
  expect(await valuesOf(root)).toEqual(['before', 'after']);
});

test('what a full disk has refused still stands in the log', async () => {
  const root = new RootLogger('Application', { storage: newStorage(), limit: 2 });
  for (const step of ['first', 'second']) root.info(step);
  // Reading writes these two now, while the database still takes them.
  await root.getRecords();
  const add = vi.spyOn(IDBObjectStore.prototype, 'add').mockImplementation(() => {
    throw new DOMException('The disk is full.', 'QuotaExceededError');
  });
  // Restores add even if an expectation fails, or later tests would meet the full disk too.
  onTestFinished(() => add.mockRestore());
  root.info('why the user calls');
  expect(await valuesOf(root)).toEqual(['second', 'why the user calls']);
  // A second read shows that the refused record went back to the waiting list and wasn't just
  // handed out once.
  expect(await valuesOf(root)).toEqual(['second', 'why the user calls']);
});

test('the text of the records can be read by people', async () => {
  const root = new RootLogger('Application', { storage: newStorage() });
  const error = new TypeError('No such camera');
  // Stacks differ between browsers, so this one is fixed. It lacks the title, which errorText then
  // puts in front.
  error.stack = 'at open (main.js:1:2)';
  // Holds for the first record only. The date is built from local parts, so the clock reads 21:05
  // in every time zone and just the offset varies.
  vi.spyOn(Date, 'now').mockReturnValueOnce(new Date(2024, 2, 7, 21, 5, 3, 120).getTime());
  root.getLogger('ServerActions').warn('fetch cameras', 'North Gate', 12);
  root.error('Export log file failed.', error);

  const [first, ...others] = String(await root.getRecords()).split('\n');
  expect(first).toMatch(
    /^2024-03-07 21:05:03\.120 [+-]\d\d:\d\d {2}WARN {3}ServerActions: fetch cameras \| North Gate \| 12$/,
  );
  // Line breaks within a value are indented by four blanks; the empty text at the end comes from
  // the last record's own line break.
  expect(others).toEqual([
    expect.stringMatching(/ERROR {2}Application: Export log file failed\. \| TypeError: No such camera$/),
    '    at open (main.js:1:2)',
    '',
  ]);
});

test('a text that cannot be read is not quoted', async () => {
  const root = new RootLogger('Application', { storage: newStorage() });
  await new Response('p: "open sesame"').json().catch(root.error);
  expect(await valuesOf(root)).toEqual([expect.stringMatching(/^SyntaxError: \(unreadable text\)/)]);
  expect(String(await root.getRecords())).not.toContain('sesame');
});

// The second value has 4018 characters, and the cut at 4000 leaves 18 of the GUID, too few for the
// pattern. With the query hidden, 23 characters remain; taking off the last 100 leaves none.
test.each([
  { content: 'addresses', value: 'a://'.repeat(500_000), start: 'a://a://' },
  {
    content: 'half a session',
    value: `?${'a'.repeat(3980)} 5ec3e700-0ea1-4bad-8bad-c0ffee5ec3e7`,
    start: '',
  },
])('a text that is cut off stays quick to log, and without secrets: $content', async ({ value, start }) => {
  const root = new RootLogger('Application', { storage: newStorage() });
  root.info(value);

  const [text = ''] = await valuesOf(root);
  expect(text.slice(0, 8)).toBe(start);
  expect(text.length).toBeLessThanOrEqual(2000);
});

const unreadable = {
  get name() {
    throw new Error('gone');
  },
};

// An address loses all up to its last @, since a password may hold one too. In 640x480 a digit
// stands before "0x", so it isn't taken for a session. Members come in the order of the list in
// textOf, not of the object, so id precedes name.
test.each([
  { value: 'http://10.0.0.5:8081/login.web?u=ann&p=secret', text: 'http://10.0.0.5:8081/login.web?...' },
  { value: 'no reply from rtsp://ann:p@ss/secret@cam/1 yet', text: 'no reply from rtsp://cam/1 yet' },
  { value: 'u=ann&p=secret', text: 'u=...' },
  { value: 'Session 0x5Ec3e7, at%200x5ec3e7', text: 'Session ..., at%20...' },
  {
    value: { id: '5ec3e700-0ea1-4bad-8bad-c0ffee5ec3e7_/Gates', name: '640x480' },
    text: '{id: ..._/Gates, name: 640x480}',
  },
  { value: 'The key 5ec3e75ec3e75ec3 is not valid', text: 'The key ... is not valid' },
  { value: 'Authorization: Bearer secret is not valid', text: 'Authorization: Bearer ... is not valid' },
  {
    value: { name: 'Gate', id: 0, password: 'secret', info: { token: 'secret' } },
    text: '{id: 0, name: Gate}',
  },
  { value: [null, undefined, { sessionId: 'secret' }], text: '[null, undefined, {}]' },
  { value: unreadable, text: '(unreadable)' },
])('a value is logged as "$text"', async ({ value, text }) => {
  const root = new RootLogger('Application', { storage: newStorage() });
  root.info(value);

  expect(await valuesOf(root)).toEqual([text]);
});
