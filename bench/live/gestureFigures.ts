/*
 * Measures a live page with sixteen panels in a single browser tab, first at rest and then under
 * synthetic touches. The three measurements share the tab and the demo service, so each begins
 * with the page as the one before has left it. While gestures are made, one pass counts the
 * streams that open and a later one traces the main thread, which keeps the cost of tracing out of
 * the stream counts. Both passes wait after a gesture, so that its late effects don't fall into
 * the next one.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { sum } from 'es-toolkit';
import type { DemoService } from '../../demo/DemoService';
import { waitFor } from '../../test/node/engines/waitFor';
import { cameraFormats } from '../../www/scripts/api-v2/head/mediaTypes';
import { DESKTOP } from '../Chromium';
import type { Figure } from '../Figure';
import { findLongest, findSlowFrame, timeFrames, type Work, watchMainThread } from '../lists/watchMainThread';
import { readProbe } from '../start/Installation';
import { storeSite } from '../storeSite';
import type { Tab } from '../Tab';
import { Finger, type Place } from './Finger';
import { playAlone } from './playAlone';
import { countReopened, viewOf } from './testRooms';

const ROUNDS = 5;

/** Milliseconds in which a page or a panel comes to rest. */
const GLIDE_TIME = 500;

/** Milliseconds after which whatever opens or closes a stream has done so. */
const OPENING_TIME = 1500;

const PLAYING_SECONDS = 5;

/** What happens on the live page while sixteen cameras play, untouched and touched. */
export async function measureGestures(application: string, demo: DemoService): Promise<Figure[]> {
  // The service is shared with the measurements of playing, which limit its formats too, so the
  // one wanted here is set again before the page opens.
  demo.limitFormats(cameraFormats.h264);
  // A turn of the page brings the second half of these cameras back.
  const script = `${storeSite(demo.url, viewOf(16, 8))}\n${await readProbe('lists/drawn')}`;
  // The elements are awaited from top to bottom. The count of drawn components has to come first,
  // since it needs a page that nobody has touched.
  return playAlone(application, script, async (tab) => [
    await measureDrawn(tab),
    await measureReopened(tab, demo),
    ...(await measureFrames(tab)),
  ]);
}

/** The panel of a camera. Its name begins with the recorder's: both have cameras of the same names. */
const findPanel = (finger: Finger, camera: string): Promise<Place> =>
  finger.find('', `button[aria-label$=" - ${camera}, motion"]`);

async function measureDrawn(tab: Tab): Promise<Figure> {
  // What the first status reply draws, and the page's label when it goes, is no frame's doing.
  await findPanel(new Finger(tab), 'Camera 8');
  await waitFor('rest', () => tab.evaluate(`!document.querySelector('[role="status"][data-shown]')`));
  // Counting begins only once the panels are there and the label has gone, and it is read after
  // the pause, so the drawing at the start stays out of a figure whose limit is 0.
  await tab.evaluate('noteDrawn()');
  await sleep(1000 * PLAYING_SECONDS);
  const { components } = await tab.evaluate<{ components: number }>('takeDrawn()');
  const name = `components that React draws while sixteen cameras play for ${PLAYING_SECONDS} seconds`;
  return { name, value: components, limit: 0, unit: '' };
}

async function measureReopened(tab: Tab, demo: DemoService): Promise<Figure> {
  const finger = new Finger(tab);
  const turnDevice = (width: number, height: number) =>
    tab.send('Emulation.setDeviceMetricsOverride', { width, height, deviceScaleFactor: 1, mobile: false });
  const chooseLayout = async (name: string) => {
    await finger.tapButton('Change Layout');
    await finger.tapButton(name);
  };
  // The steps run in the order written here, and several need the state left by the one before:
  // the pinch acts on the camera in focus, "Back" ends that focus, and the last turn restores the
  // width and height for the tracing that follows.
  const steps: Record<string, () => Promise<unknown>> = {
    swipe: () => finger.swipe(-DESKTOP.width / 2),
    focus: async () => finger.tap(await findPanel(finger, 'Camera 6')),
    pinch: () => finger.spread(2),
    'end of the focus': () => finger.tapButton('Back'),
    async swap() {
      await finger.tapButton('View More');
      await finger.tapButton('Edit Panels');
      await finger.swipe(DESKTOP.width / 4, await findPanel(finger, 'Camera 6'));
      await finger.tapButton('Done');
    },
    'smaller layout': () => chooseLayout('9 panels'),
    'larger layout': () => chooseLayout('16 panels'),
    turn: () => turnDevice(DESKTOP.height, DESKTOP.width),
    'turn back': () => turnDevice(DESKTOP.width, DESKTOP.height),
  };
  const reopened: [name: string, count: number][] = [];
  for (const [name, act] of Object.entries(steps)) {
    // The pause belongs to what is counted. A stream that opens a second after the gesture would
    // otherwise be missed, or blamed on the next step.
    const happen = async () => {
      await act();
      await sleep(OPENING_TIME);
    };
    reopened.push([name, await countReopened(demo, happen)]);
  }
  // One stream in one step is enough to exceed the limit: counts of 0, 2 and 1 give 3, and the
  // text beside tells which steps they came from.
  return {
    name: 'streams opened anew of cameras that stay on the screen',
    value: sum(reopened.map(([, count]) => count)),
    limit: 0,
    unit: '',
    beside: reopened.map(([name, count]) => `${name} ${count}`).join(', '),
  };
}

async function measureFrames(tab: Tab): Promise<Figure[]> {
  const finger = new Finger(tab);
  // Each name given to `watch` must be a key here, as work under another name is dropped without
  // an error.
  const works: Record<string, Work[]> = { swipe: [], focus: [], pinch: [], 'end of the focus': [] };
  const watch = async (name: string, act: () => Promise<void>) => {
    // The glide is traced along with the gesture, because frames are still drawn after the finger
    // has left. The longer pause below comes when tracing has ended, so what streams do then costs
    // the gesture nothing.
    const work = await watchMainThread(tab, async () => {
      await act();
      await sleep(GLIDE_TIME);
    });
    works[name]?.push(work);
    await sleep(OPENING_TIME);
  };
  for (let round = 0; round < ROUNDS; round++) {
    await watch('swipe', () => finger.swipe(-DESKTOP.width / 2));
    // The panel is looked up before the trace begins. `find` evaluates scripts in the page until
    // the panel is at rest, and that work would otherwise count as the gesture's. The same holds
    // for the button "Back" below.
    const panel = await findPanel(finger, 'Camera 6');
    await watch('focus', () => finger.tap(panel));
    await watch('pinch', () => finger.spread(2));
    const back = await finger.find('Back');
    await watch('end of the focus', () => finger.tap(back));
  }
  // The worst gesture decides: times of 12, 9, 18 and 11 ms give 18. A gesture without any timed
  // frame yields NaN, which `Math.max` passes on, so it can't pass for a fast one.
  const describe = (name: string, read: (works: Work[]) => number, limit: number): Figure => {
    const gestures = Object.entries(works).map(([gesture, done]) => ({ gesture, time: read(done) }));
    return {
      name,
      value: Math.max(...gestures.map(({ time }) => time)),
      limit,
      unit: 'ms',
      beside: gestures.map(({ gesture, time }) => `${gesture} ${time.toFixed()}`).join(', '),
    };
  };
  // Frames are timed within each round and pooled afterwards, so the pause between two rounds
  // never counts as a frame. Of 200 pooled frames, the 190th from the fastest is taken. The
  // longest task is the maximum over all rounds instead.
  return [
    describe(
      'main-thread time of 95 of 100 frames of a gesture, while sixteen cameras play',
      (done) => findSlowFrame(done.flatMap(timeFrames)),
      16.7,
    ),
    describe('longest task of such a gesture', (done) => Math.max(...done.map(findLongest)), 50),
  ];
}
