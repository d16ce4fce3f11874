/*
 * Checks the arithmetic of the pages with plain keyed objects: how many there are, which one
 * follows, and which cameras it holds.
 */
import { expect, test } from 'vitest';
import { countPages, getPage, turnPage } from './pages';

const cameras = Array.from({ length: 10 }, (_, index) => ({ key: `${index + 1}` }));

test.each([
  { cameraCount: 10, panelCount: 4, pages: 3 },
  { cameraCount: 10, panelCount: 9, pages: 2 },
  { cameraCount: 4, panelCount: 4, pages: 1 },
  { cameraCount: 0, panelCount: 4, pages: 1 },
])('$cameraCount cameras take $pages pages of $panelCount', ({ cameraCount, panelCount, pages }) => {
  expect(countPages(cameraCount, panelCount)).toBe(pages);
});

// A fraction means that the page begins with another camera. From 1.5, forward gives 2, but back
// gives 1, or the cameras at its begin would be skipped. A number too high counts as the last
// page: 7 becomes 3.
test.each([
  { from: 1, to: 2, back: 3, shown: ['5', '6', '7', '8'] },
  { from: 2, to: 3, back: 1, shown: ['9', '10'] },
  { from: 3, to: 1, back: 2, shown: ['1', '2', '3', '4'] },
  { from: 1.5, to: 2, back: 1, shown: ['5', '6', '7', '8'] }, // there were fewer cameras before the first shown one
  { from: 3.25, to: 1, back: 3, shown: ['1', '2', '3', '4'] },
  { from: 7, to: 1, back: 2, shown: ['1', '2', '3', '4'] }, // there were more cameras before
])('page $from of 3 is followed by $to and comes after $back', ({ from, to, back, shown }) => {
  expect([turnPage(from, 3, true), turnPage(from, 3, false)]).toEqual([to, back]);
  expect(getPage(cameras, to, 4).map(({ key }) => key)).toEqual(shown);
});
