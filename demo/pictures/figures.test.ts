/*
 * Compares what `sightingsBetween` claims with what is really drawn. It takes a sighted figure,
 * draws the scene at that moment and again when nothing moves, and counts how many pixels differ
 * inside the figure's box.
 */
import { afterAll, expect, test } from 'vitest';
import { pixelsOf } from '../testing/pixelsOf';
import { sightingsBetween } from './figures';
import { motionAt } from './motion';
import { Pictures } from './Pictures';

const pictures = new Pictures();
afterAll(() => pictures.close());

const noon = new Date(2025, 11, 4, 12).getTime();

test.each([
  { scene: 'corridor', kind: 'person' },
  { scene: 'gate', kind: 'vehicle' },
] as const)(
  'the outline of a $kind in the $scene lies where the picture has changed',
  async ({ scene, kind }) => {
    // Has no name, so no clock is written into the pictures that could differ between them.
    const look = { scene, width: 320, height: 180 };
    const [seen] = sightingsBetween(look, kind, noon, noon + 3_600_000);
    if (!seen) throw new Error(`There is no ${kind} in the ${scene}.`);
    let rest = seen.time;
    // Steps on by whole seconds until the scene is at rest.
    while (motionAt(scene, rest)) rest += 1000;
    const [full, empty] = await Promise.all(
      [seen.time, rest].map(async (time) => pixelsOf(await pictures.still({ ...look, quality: 90, time }))),
    );
    const { left, top, right, bottom } = seen.box;
    let [inside, changed] = [0, 0];
    for (let y = 0; y < look.height; y++) {
      for (let x = 0; x < look.width; x++) {
        // The box is in ten-thousandths of the picture, so pixel 160 of 320 lies at 5000.
        const [across, down] = [(x / look.width) * 10_000, (y / look.height) * 10_000];
        if (across < left || across > right || down < top || down > bottom) continue;
        inside++;
        // Four bytes a pixel; the first one is compared, and a difference of up to 12 is taken as
        // noise of the JPEG.
        const at = (y * look.width + x) * 4;
        if (Math.abs((full?.data[at] ?? 0) - (empty?.data[at] ?? 0)) > 12) changed++;
      }
    }
    // A box also holds background around the figure, so far less than all of it has to change.
    expect(changed / inside).toBeGreaterThan(0.4);
  },
);
