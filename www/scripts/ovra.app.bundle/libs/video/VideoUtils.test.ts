/*
 * Checks the arithmetic of picture sizes and the choice of a layout by number of cameras, with
 * rows placed at the limits where the answer changes.
 */
import { dimensions2Cif } from '@brinmoor/renderer';
import { describe, expect, test } from 'vitest';
import {
  dimensions4x3,
  frameRenderDimensions,
  getLayoutForNumCameras,
  getPageVideoContentSize,
} from './VideoUtils';

// 800 × 0.75 is 600, so a height of 616 is just within the tolerance of 16 and 617 is not. 704 ×
// 240 is far from 528 and passes only because its width and height are listed together.
test.each([
  { height: 240, width: 704, is2Cif: true, is4x3: true },
  { height: 288, width: 720, is2Cif: true, is4x3: true },
  { height: 480, width: 704, is2Cif: false, is4x3: true },
  { height: 240, width: 352, is2Cif: false, is4x3: true },
  { height: 1024, width: 1280, is2Cif: false, is4x3: true },
  { height: 120, width: 176, is2Cif: false, is4x3: true },
  { height: 616, width: 800, is2Cif: false, is4x3: true },
  { height: 617, width: 800, is2Cif: false, is4x3: false },
  { height: 720, width: 1280, is2Cif: false, is4x3: false },
])('$width × $height is 2CIF: $is2Cif, and 4:3: $is4x3', ({ height, width, is2Cif, is4x3 }) => {
  expect([dimensions2Cif(height, width), dimensions4x3(height, width)]).toEqual([is2Cif, is4x3]);
});

// A 2CIF frame has its height doubled, 240 to 480; other frames only lose their fractions.
test.each([
  { size: { width: 704, height: 240 }, drawn: { width: 704, height: 480 } },
  { size: { width: 640.6, height: 480.9 }, drawn: { width: 640, height: 480 } },
])('a frame of $size is drawn as $drawn', ({ size, drawn }) => {
  expect(frameRenderDimensions(size)).toEqual(drawn);
});

describe('room for video', () => {
  // The height is the lesser of width × 0.75 and 80% of the page: 300 against 800, then 750
  // against 400, where the width shrinks to 400 × 4 / 3.
  test.each([
    { page: { width: 400, height: 1000 }, video: { width: 400, height: 300 } },
    { page: { width: 1000, height: 500 }, video: { width: 533.33, height: 400 } },
  ])('on a page of $page is $video', ({ page, video }) => {
    const { width, height } = getPageVideoContentSize(page);
    expect([width, height]).toEqual([expect.closeTo(video.width), expect.closeTo(video.height)]);
  });

  // No cameras still get the first layout, and five take the next larger one. Finding the smallest
  // relies on the layouts being listed by ascending length.
  test.each([
    { count: 0, panels: 1 },
    { count: 4, panels: 4 },
    { count: 5, panels: 6 },
    { count: 26, panels: undefined },
  ])('for $count cameras is a layout of $panels panels', ({ count, panels }) => {
    expect(getLayoutForNumCameras(count)?.length).toBe(panels);
  });
});
