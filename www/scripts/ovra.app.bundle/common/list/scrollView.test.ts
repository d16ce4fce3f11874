/*
 * Checks the rows found on screen, then passes them on to findRowsToLoad, which should add up to
 * three on either side.
 */
import { range } from 'es-toolkit';
import { expect, test } from 'vitest';
import { findRowsOnScreen, findRowsToLoad } from './scrollView';

// Below the header, offset 1000 lies 900 into the rows: within row 4, which spans 800 to 1000.
test.each([
  { what: 'all, the last one only at the lower edge', count: 4, offset: 0, onScreen: [0, 3], toLoad: [0, 3] },
  { what: 'some in the middle', count: 10, offset: 1000, onScreen: [5, 8], toLoad: [2, 9] },
  { what: 'the last ones', count: 10, offset: 1400, onScreen: [7, 9], toLoad: [4, 9] },
  { what: 'fewer below a header', count: 10, header: 100, offset: 1000, onScreen: [4, 7], toLoad: [1, 9] },
])('of rows of 200 pixels in a window of 600 are on the screen: $what', (rows) => {
  const { count, header = 0, offset, onScreen, toLoad } = rows;
  // Cases give both ends inclusively, but range excludes its end.
  const between = ([first = 0, last = 0]: number[]) => range(first, last + 1);
  const found = findRowsOnScreen(Array(count).fill(200), header, offset, 600);
  expect(found).toEqual(between(onScreen));
  expect(findRowsToLoad(found, count)).toEqual(between(toLoad));
});
