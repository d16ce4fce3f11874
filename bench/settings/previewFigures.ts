/*
 * Looks at the camera preview in two visits that run side by side. One stays on "Display Settings"
 * for a minute and counts streams, reads of the settings and drawing. The other walks through the
 * cameras while video is held back, to catch a picture that appears before the new camera can have
 * sent one, and then counts what the walk leaves open.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { waitFor } from '../../test/node/engines/waitFor';
import { urls } from '../../www/scripts/api-v2/head/urls';
import type { Figure } from '../Figure';
import type { Visit } from '../lists/Visit';
import { countLeft } from '../live/leftoverFigures';
import { viewOf } from '../live/testRooms';
import { visitLive } from '../live/visitLive';
import { readProbe } from '../start/Installation';

const TEST_ROOM = 20;
const CAMERAS = 4;
const VISITS = 200;
const SECONDS = 60;

/** Milliseconds after which the page is complete. */
const SETTLING_TIME = 3000;

/** What the preview of a camera shows, and what it costs to look at it. */
export async function measurePreview(application: string): Promise<Figure[]> {
  // Both measurements get a live page of their own, so the taps of one don't disturb the other.
  const use = (measure: (visit: Visit) => Promise<Figure[]>) =>
    visitLive(application, ['testRoom'], viewOf(CAMERAS), measure);
  return (await Promise.all([use(watchDisplaySettings), use(visitCameras)])).flat();
}

/**
 * The exact match matters: Playwright otherwise accepts a part of the name, in any case of
 * letters.
 */
const tap = ({ page }: Visit, name: string) => page.getByRole('button', { name, exact: true }).click();

async function watchDisplaySettings(visit: Visit): Promise<Figure[]> {
  const { page, installation } = visit;
  const { demo } = installation;
  demo.setCameraStatus(TEST_ROOM, 1, { motion: false }); // else its border would change
  await tap(visit, 'Camera 1');
  await tap(visit, 'Camera Settings');
  await page.getByRole('heading', { name: 'Camera 1', exact: true }).waitFor();
  await tap(visit, 'Display Settings');
  await tap(visit, 'Position');
  await page.getByRole('radio', { name: 'Top Left' }).click();
  await tap(visit, 'Template');
  await page.getByRole('checkbox', { name: 'Time', exact: true }).click();
  await tap(visit, 'OK');
  // Counting starts only after this pause. Requests and drawing that belong to opening the page
  // would otherwise be added to those of the quiet minute.
  await sleep(SETTLING_TIME);
  demo.forgetRequests();
  await page.evaluate('noteDrawn()');
  await sleep(1000 * SECONDS);
  const { places } = await page.evaluate<{ places: number[] }>('takeDrawn()');
  // Streams still open plus those requested during the minute. One that stays open throughout
  // gives 1 + 0 = 1, within the limit; one that is opened again gives 1 + 1 = 2.
  const streams = demo.openStreams() + demo.requests(urls.video).length;
  // Only reads count, not requests that store a setting.
  const reads = demo.requests(urls.camera).filter(({ method }) => method === 'GET').length;
  // The clock may be drawn once a second and once more at the edge of the minute, hence 61. The 0
  // in the maximum keeps the value finite if nothing was drawn.
  return [
    {
      name: 'streams of a minute on "Display Settings", or reads of the settings',
      value: Math.max(streams, reads),
      limit: 1,
      unit: '',
      beside: `${streams} and ${reads}`,
    },
    {
      name: 'places that React draws meanwhile: the row "Template" and the clock on the video',
      value: places.length,
      limit: 2,
      unit: '',
    },
    {
      name: 'times that either of them was drawn',
      value: Math.max(0, ...places),
      limit: SECONDS + 1,
      unit: '',
      beside: places.join(', '),
    },
  ];
}

/** Goes from camera to camera. Each sends its first frame only after a while, in which the preview must stay empty. */
async function visitCameras(visit: Visit): Promise<Figure[]> {
  const { page, installation } = visit;
  const { demo } = installation;
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await page.evaluate(await readProbe('settings/previewed'));
  let strange = 0;
  for (let time = 0; time < VISITS; time++) {
    // Goes 1, 2, 3, 4, 1 and so on, so two visits in a row never have the same camera and a
    // leftover picture would be that of another one.
    const camera = 1 + (time % CAMERAS);
    await tap(visit, `Camera ${camera}`);
    // The live page must have its stream before video is held and the requests are forgotten. A
    // late request of its own would otherwise pass for that of the preview below.
    await waitFor('the live page', () => demo.openStreamsByCamera(TEST_ROOM)[camera]);
    demo.hold(urls.video);
    demo.forgetRequests();
    // The result is dropped: this only clears what was noted before the settings open.
    await page.evaluate('takePreviewed()');
    await tap(visit, 'Camera Settings');
    await page.getByRole('heading', { name: `Camera ${camera}`, exact: true }).waitFor();
    await waitFor('the stream', () => demo.requests(urls.video).length > 0);
    // Adds at most 1 for a visit, however many pictures it showed.
    strange += Number((await page.evaluate<number>('takePreviewed()')) > 0);
    demo.release(urls.video);
    // Once video is released a picture has to come. Without this wait, a preview that never shows
    // anything would pass with 0 strange visits.
    await waitFor('a picture', () => page.evaluate<number>('takePreviewed()'));
    await tap(visit, 'Back');
    await tap(visit, 'Back'); // the live page still has its eye on the camera
  }
  const { streams, polls } = await countLeft(visit);
  return [
    {
      name: 'visits to changing cameras that show a picture before the camera has sent one',
      value: strange,
      limit: 0,
      unit: `of ${VISITS}`,
    },
    {
      name: 'streams and status requests that they leave',
      value: streams + polls,
      limit: 0,
      unit: '',
    },
  ];
}
