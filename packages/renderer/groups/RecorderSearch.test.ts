/*
 * Checks how `RecorderSearch.readTime` turns the replies of a demo web service into a time and its
 * precision, or into nothing when no date is found.
 */
import { expect, test } from 'vitest';
import { startDemo } from '../../../test/browser/demo';
import { RecorderSearch } from './RecorderSearch';
import { searchPaths } from './searchPaths';

const text = '2024-03-01T10:00:00Z';
const time = Date.parse(text);

// `timeWithMs` wins if it holds a date, and gives precision 1 even without a fraction. Otherwise
// `time` counts, here in whole seconds, hence 1000.
test.each([
  { body: { timeWithMs: '2024-03-01T10:00:00.250Z', time: text }, is: { time: time + 250, precision: 1 } },
  { body: { timeWithMs: text, time: text }, is: { time, precision: 1 } },
  { body: { timeWithMs: '', time: text }, is: { time, precision: 1000 } },
  { body: { timeWithMs: { odd: 5 }, time: text }, is: { time, precision: 1000 } },
  { body: { timeWithMs: text, time: 5 }, is: { time, precision: 1 } },
  { body: text, is: { time, precision: 1000 } },
  { body: { timeWithMs: null }, is: undefined },
])('a search that answers $body stands at $is', async ({ body, is }) => {
  const demo = await startDemo({ recorders: ['testRoom'] });
  await demo.answer(searchPaths.time, { body });
  const search = new RecorderSearch(demo.url, '1');
  expect(await search.readTime(new AbortController().signal)).toEqual(is);
});
