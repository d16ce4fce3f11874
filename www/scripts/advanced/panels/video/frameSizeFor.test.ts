/*
 * Checks the size in which a still is asked for: cameras with and without a known shape are put
 * into one panel, and the rounded result has to match. Both tests count on one device pixel for
 * each CSS pixel.
 */
import { expect, test } from 'vitest';
import { digitalPtzTypes, ptzTypes } from '../../../api-v2/head/mediaTypes';
import type { Server } from '../../../api-v2/Server';
import { Camera, CameraResolution } from '../../../api-v2/video/Camera';
import { DigitalPtzRectangle } from '../../../api-v2/video/DigitalPtzRectangle';
import { DigitalPtzView } from '../../../api-v2/video/DigitalPtzView';
import { frameSizeFor } from './frameSizeFor';

const resolution = new CameraResolution(1280, 720);
const createCamera = (changes: Partial<Camera> = {}) => Object.assign(new Camera({} as Server, 1), changes);
const { normal, dewarp } = digitalPtzTypes;
const ptzType = ptzTypes.digital;
const createPart = (width: number, height: number) =>
  new DigitalPtzView(normal, { rectangle: new DigitalPtzRectangle(10, 10, width, height) });
const upright = createCamera({ ptzType, digitalPtzView: createPart(100, 200), resolution });
const halfLines = new CameraResolution(704, 288);
/**
 * The view is twice as wide as high, but half of the lines are missing, so its height counts
 * double: 200 by 200, which fills 241 by 241.
 */
const enlarged = createCamera({ ptzType, digitalPtzView: createPart(200, 100), resolution: halfLines });

test.each([
  { kind: 'a camera of unknown shape', camera: createCamera(), width: 321, height: 241 },
  { kind: 'a wide camera', camera: createCamera({ resolution }), width: 321, height: 181 },
  {
    kind: 'an analogue camera with half of its lines',
    camera: createCamera({ resolution: halfLines }),
    width: 295,
    height: 241,
  },
  { kind: 'a square view of it', camera: enlarged, width: 241, height: 241 },
  { kind: 'an upright view of a wide camera', camera: upright, width: 121, height: 241 },
  {
    kind: 'a dewarped view',
    camera: createCamera({ ptzType, digitalPtzType: dewarp, resolution }),
    width: 321,
    height: 241,
  },
])('$kind is asked for in its own shape, as far as it has one', ({ camera, width, height }) => {
  // Half of 641 by 481, rounded up, leaves room for 321 by 241. A shape of 1280 by 720 fits in
  // with 321 by 180.6, hence 181.
  expect(frameSizeFor(camera, { width: 641, height: 481 }, 50)).toEqual({ width, height });
});

// Zero sides fall back to 4 by 3.
test('a panel without a size asks for something all the same', () => {
  expect(frameSizeFor(createCamera(), { width: 0, height: 0 }, 100)).toEqual({ width: 4, height: 3 });
});
