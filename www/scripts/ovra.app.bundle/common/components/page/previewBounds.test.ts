/*
 * Sends each page size through isPortrait, getPreviewBounds and getVideoDimensions in turn, and
 * compares the resulting picture in whole pixels.
 */
import { expect, test } from 'vitest';
import { getPreviewBounds, getVideoDimensions, isPortrait } from './previewBounds';

const HD = { width: 1920, height: 1080 };
/**
 * Null sides fall back to 150 x 100: within 512 x 720 that gives 512 x 341.
 */
const unknown = { width: null, height: null };

// The upright 390 x 800 leaves 390 x 280, 35% of the height, and HD fitted to that width is 219
// high. At 360 x 330 the page is wider than high, but stays upright because it is under 480.
test.each([
  { page: 'an upright phone', size: [390, 800], resolution: HD, video: [390, 219] },
  {
    page: 'an upright phone, with a fisheye',
    size: [390, 800],
    resolution: { width: 9, height: 9 },
    video: [280, 280],
  },
  { page: 'a small phone, above its keyboard', size: [360, 330], resolution: HD, video: [205, 115] },
  { page: 'a phone across', size: [844, 342], resolution: HD, video: [422, 237] },
  { page: 'a square window', size: [600, 600], resolution: HD, video: [300, 169] },
  { page: 'a tablet, without a resolution', size: [1024, 720], resolution: unknown, video: [512, 341] },
  { page: 'an upright tablet', size: [768, 950], resolution: HD, video: [591, 333] },
  { page: 'an upright tablet, with several cameras', size: [768, 950], isShared: true, video: [768, 576] },
  { page: 'an upright phone, with several cameras', size: [390, 800], isShared: true, video: [373, 280] },
])('on $page the video measures $video', ({ size: [width = 0, height = 0], isShared, resolution, video }) => {
  const bounds = getPreviewBounds({ width, height }, isPortrait({ width, height }), isShared);
  // The rows with several cameras name no resolution and are measured with a 4:3 picture.
  const dimensions = getVideoDimensions(bounds, resolution ?? { width: 4, height: 3 });
  expect([dimensions.width, dimensions.height].map(Math.round)).toEqual(video);
});
