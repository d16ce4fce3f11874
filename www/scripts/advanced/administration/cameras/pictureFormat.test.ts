/*
 * Checks how resolutions are named and how large a preview becomes, with the video standard
 * deciding on both.
 */
import { expect, test } from 'vitest';
import { videoStandards } from '../../../api-v2/head/deviceTypes';
import { CameraResolution } from '../../../api-v2/video/Camera';
import { previewSize, resolutionText } from './pictureFormat';

const { none, ntsc, pal } = videoStandards;

test.each([
  [704, 480, ntsc, '4CIF'],
  [704, 480, pal, '704x480'],
  [704, 288, pal, '2CIF'],
  [352, 240, ntsc, 'CIF'],
  [352, 240, none, '352x240'],
])('%ix%i with video standard %i reads %s', (width, height, standard, text) =>
  expect(resolutionText(new CameraResolution(width, height), standard)).toBe(text),
);

// A room of 800x400 is wider than 4:3, so the height rules: 400 * 4 / 3 gives 533. At 500x400 the
// width rules and gives 375. Height 0 counts as 400.
test.each([
  { room: [800, 400], of: [1920, 1080], size: [533, 400] },
  { room: [500, 400], of: [1920, 1080], size: [500, 375] },
  { room: [800, 0], of: [1920, 1080], size: [533, 400] },
  { room: [900, 700], of: [704, 480], size: [400, 300] },
])('in $room a picture of $of is previewed as $size', ({ room, of, size }) => {
  const toSize = ([width = 0, height = 0]: number[]) => ({ width, height });
  const { width, height } = toSize(of);
  expect(previewSize(toSize(room), new CameraResolution(width, height), ntsc)).toEqual(toSize(size));
});
