import { setTimeout as sleep } from 'node:timers/promises';
import { ViewSlotItemTypes } from '../../www/scripts/api-v2/head/itemTypes';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { begin } from '../begin';
import { type Figure, medianOf } from '../Figure';
import { type Visit, WRITING_TIME } from '../lists/Visit';
import { findSlowFrame, timeFrames, watchMainThread } from '../lists/watchMainThread';
import { type StoredView, serverKeyOf } from '../storeSite';

/** A live page with the one camera of a campus that can be steered. */
export const YARD: StoredView = {
  name: '1x1',
  size: 1,
  items: [{ index: 0, serverKey: serverKeyOf(30), item: 180, type: ViewSlotItemTypes.camera }],
};

/** Pixels a second. */
const SPEED = 150;

/** What the drag of a slider costs, draws, sends and stores. */
export async function measureSliders(visit: Visit): Promise<Figure[]> {
  const { page, devTools, installation } = visit;
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).click();

  await page.getByRole('button', { name: /Library Yard$/ }).click(); // with its campus, since others have one, too
  await tap('Camera Settings');
  await openSlider(visit, 'PTZ Control Speed');
  begin();
  installation.demo.forgetRequests();
  const documents = await page.evaluate<number>('cameraDocuments.length');
  await drag(visit, 'right');
  await page.keyboard.press('Escape');
  await sleep(WRITING_TIME);
  const speeds = installation.demo.requests(urls.ptz).length;
  const written = (await page.evaluate<number>('cameraDocuments.length')) - documents;
  await tap('Back');
  await tap('Back');

  await tap('Menu');
  await tap('Configuration');
  await tap('CAMERA SETTINGS');
  await openSlider(visit, 'PTZ Controls Opacity');
  const frames = timeFrames(await watchMainThread(devTools, () => drag(visit, 'right')));
  await page.evaluate('noteDrawn()');
  await drag(visit, 'left');
  const { rows } = await page.evaluate<{ rows: number }>('takeDrawn()');
  await page.keyboard.press('Escape');
  await tap('Back');
  return [
    {
      name: 'main-thread time of 95 of 100 frames while the handle of a slider is dragged over its range',
      value: findSlowFrame(frames),
      limit: 16.7,
      unit: 'ms',
      beside: `median ${medianOf(frames).toFixed(1)} ms, ${frames.length} frames`,
    },
    { name: 'rows of the page drawn by such a drag, beside its own', value: rows - 1, limit: 0, unit: '' },
    { name: 'requests sent by a drag of "PTZ Control Speed"', value: speeds, limit: 1, unit: '' },
    { name: 'documents of the cameras made by it', value: written, limit: 1, unit: '' },
  ];
}

/** Opens the dialog of a row, with the handle at the left end. */
async function openSlider({ page }: Visit, row: string): Promise<void> {
  await page.getByRole('button', { name: row, exact: true }).click();
  await page.getByRole('slider').press('Home');
  await sleep(WRITING_TIME);
}

/** Drags the handle from one end to the other. The browser moves the finger, so it never rests on the way. */
async function drag({ page, devTools }: Visit, way: 'right' | 'left'): Promise<void> {
  const { x, y, width, height } = (await page.getByRole('slider').boundingBox()) ?? NOWHERE;
  await devTools.send('Input.synthesizeScrollGesture', {
    x: way === 'right' ? x : x + width,
    y: y + height / 2,
    xDistance: way === 'right' ? width : -width,
    speed: SPEED,
    preventFling: true,
    gestureSourceType: 'touch',
  });
}

const NOWHERE = { x: 0, y: 0, width: 0, height: 0 };
