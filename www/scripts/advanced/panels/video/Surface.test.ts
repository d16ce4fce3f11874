/*
 * Checks that Surface gives its place in page pixels, whatever ratio the window has later.
 */
import { expect, test } from 'vitest';
import { setPixelRatio } from '../../../../../test/browser/setPixelRatio';
import { Surface } from './Surface';

test('a picture lies where it is seen, also once the window has moved to a screen with fewer pixels', async () => {
  await setPixelRatio(2);
  const surface = new Surface(document.createElement('canvas'));
  surface.resize({ width: 400, height: 300 });
  surface.draw(new OffscreenCanvas(1, 1), { width: 160, height: 90 });
  // 400 × 90 / 160 is 225 high, leaving 75 of 300, half of it above.
  const place = { x: 0, y: 37.5, width: 400, height: 225 };
  expect(surface.place).toEqual(place);
  await setPixelRatio(1);
  expect(surface.place).toEqual(place);
});
