/*
 * Counts how much the phone client draws and stores when little has changed. The counters live in
 * the page and are read by evaluating expressions there, around a change that is made by a click
 * or in the demo. Both measurements start the visit anew, so their counts do not include earlier
 * use.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { sumBy } from 'es-toolkit';
import { begin } from '../begin';
import { type Figure, mostWithinASecond } from '../Figure';
import { ROWS, type Visit, WRITING_TIME } from './Visit';

type Drawn = { components: number; rows: number };

/** What is made and drawn anew when recorders come up, and when one of them goes and comes back. */
export async function measureRecorders(visit: Visit, url: string): Promise<Figure[]> {
  const { page } = visit;
  await visit.start(url);
  // Read before any page is opened, so that it covers the start alone.
  const documents = await page.evaluate<number[]>('cameraDocuments');

  await visit.open('Manage Servers');
  begin();
  const recorder = page.locator(ROWS).first();
  const rows: number[] = [];
  // The first click switches the recorder off and the second on again, so the states must stay in
  // this order.
  for (const state of ['Disabled', 'Connected']) {
    // Marks the beginning of the count, which is taken once the new state is visible in the row.
    await page.evaluate('noteDrawn()');
    await recorder.getByRole('checkbox').click();
    await recorder.getByText(state, { exact: true }).waitFor();
    rows.push((await page.evaluate<Drawn>('takeDrawn()')).rows);
  }
  // The deviations are added as absolute values, so they cannot cancel out: 0 and 2 rows give 1 +
  // 1 = 2, although their average is the wanted 1.
  return [
    {
      name: 'documents of the cameras made within a second while 50 recorders come up',
      value: mostWithinASecond(documents),
      limit: 1,
      unit: '',
      beside: `${documents.length} in all`,
    },
    {
      name: 'rows drawn more or fewer than that of the one recorder that is switched off, then on',
      value: sumBy(rows, (count) => Math.abs(count - 1)),
      limit: 0,
      unit: '',
      beside: `${rows.join(' and ')} of 50`,
    },
  ];
}

/** What replies draw and store that tell how 16 cameras are doing. */
export async function measureStatus(visit: Visit, url: string): Promise<Figure[]> {
  const { page, installation } = visit;
  await visit.start(url);
  await visit.countThumbnails(() => visit.open('Cameras')); // one that comes later is drawn as well
  type Watched = { recorder: string; cameras: number[] };
  const { recorder, cameras } = await page.evaluate<Watched>('watchCameras()');
  // Sets the state of the given cameras in the demo, then has the page ask for it once. The others
  // keep the state they had.
  const report = (changed: readonly number[], motion: boolean) => {
    for (const camera of changed)
      installation.demo.setCameraStatus(recorder, camera, { motion, loss: false });
    return page.evaluate<Drawn>('pollStatus()');
  };
  const countDocuments = () => page.evaluate<number>('cameraDocuments.length');

  const documents = await countDocuments();
  // Gives all watched cameras the same state first, so that the next report changes exactly three.
  // Its own drawing is not counted.
  await report(cameras, false);
  const three = await report(cameras.slice(0, 3), true);
  // With no cameras given, the loop does nothing and the reply is as before.
  const none = await report([], true);
  // Documents are stored with a delay, so one caused by these replies must get its time before the
  // second count.
  await sleep(WRITING_TIME);
  return [
    {
      name: 'components drawn more or fewer than the 3 of 16 whose cameras have changed',
      value: Math.abs(three.components - 3),
      limit: 0,
      unit: '',
      beside: `${three.rows} rows of the list of cameras`,
    },
    { name: 'components drawn when no camera has changed', value: none.components, limit: 0, unit: '' },
    {
      name: 'documents of the cameras made after these replies',
      value: (await countDocuments()) - documents,
      limit: 0,
      unit: '',
    },
  ];
}
