/**
 * An investigator's hour with a phone: a moment is followed from one recorder into the cloud archive and to another recorder, also
 * while both are away, and each picture that is handed over says truly when it was taken.
 */
import { range } from 'es-toolkit';
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { CLIP_DURATION } from '../../../demo/clips/clips';
import { frameNumberAt } from '../../../demo/frameNumbers';
import { numberOf } from '../../../demo/testing/numberOf';
import { addDemo } from './addDemo';
import { build } from './build';
import type { Device } from './Device';
import { dragTimeline, readPosition, readStart, readTime } from './searchPage';
import { button, chooseLayout, OPERATOR, openPage, panel, pick, title } from './user';

/** Nine and a half hours behind Greenwich all year. What the clock shows here, it has shown at both recorders before. */
const ZONE = 'Pacific/Marquesas';

const FIELD_STATION = 7;
const MAIN_ENTRANCE = 2;
const NORTH_GATE = 1;

const FRAME_RATE = 15;
const SECOND = 1000;
const MINUTE = 60 * SECOND;

/** Minutes east of Greenwich. */
const OFFSET = 330;

const PATIENCE = { timeout: 60_000 };

async function pickTime(page: Page, ...keys: string[]): Promise<void> {
  await button(page, 'Start').click();
  await page.getByRole('tab', { name: 'Time' }).click();
  for (const key of keys) await button(page, key).click();
  await button(page, 'Done').click();
  await button(page, 'OK').click();
}

async function search(page: Page): Promise<void> {
  await button(page, 'Search').click();
  await button(page, 'Pause').waitFor();
}

/** Gives the time at which the search stands then. */
async function pause(page: Page): Promise<number> {
  await button(page, 'Pause').click();
  await button(page, 'Pause').waitFor({ state: 'hidden' });
  return readPosition(page);
}

async function openPreviousSearches(page: Page): Promise<void> {
  await button(page, 'Previous Searches').click();
  await title(page, 'Previous Searches').waitFor();
}

/** Whether a frame was taken within the second that begins with another one. */
const isOfSecond = (number: number, first: number) => number >= first && number < first + FRAME_RATE;

/**
 * Has the search rest, looks at all that lies above it, and shares what a camera shows. Gives the time that the page tells, which must
 * be that of the message and the name, and the number of the frame.
 */
async function share(device: Device, camera: string) {
  const { page } = device;
  await button(page, 'Pause').click();
  const time = await readTime(page);
  await button(page, 'List Search').click();
  await button(page, 'Timeline Search').waitFor();
  await device.announce('backbutton');
  await panel(page, camera).click();
  await button(page, 'Camera Settings').click();
  await title(page, camera).waitFor();
  await device.announce('backbutton');
  await page.getByRole('button', { name: / GMT\)$/ }).click();
  await button(page, 'Cancel').click();
  await button(page, 'Share Frame').click();
  const { name, message, content } = await device.takeShared();
  expect(await readTime(page)).toBe(time);
  const [told = ''] = message.match(/(?<=^Time: ).*/) ?? [];
  expect(Date.parse(told.replace(/[()]/g, ''))).toBe(time);
  const [month, day, year, ...others] = told.replace('+', ' plus ').split(/\W+/).filter(Boolean);
  expect(name).toBe(`${[camera.replace(' ', '_'), year, month, day, ...others].join('-')}.png`);
  await button(page, 'Back').click();
  return { time, number: await numberOf(content) };
}

test('a moment stays the same on each recorder and in the cloud, and what is shared tells it truly', async () => {
  const { demo, device, page } = await addDemo(
    build,
    { recorders: ['fieldStation', 'northGate'] },
    { login: OPERATOR, platform: 'iOS', timezoneId: ZONE },
  );
  demo.setOffset(FIELD_STATION, OFFSET);

  await openPage(page, 'Search');
  await button(page, 'Select Cameras').click();
  await page.getByText('Main Entrance', { exact: true }).click();
  await button(page, 'Apply').click();
  await button(page, 'Start').click();
  await button(page, 'OK').click(); // what is picked here has passed there, and stays as it reads
  await button(page, 'Timezone').click();
  await page.getByText('Server Time (GMT+5:30)').waitFor();
  await pickTime(page, '1', '0', '4', '5');
  const start = (await readStart(page)) - OFFSET * MINUTE;
  const end = start + 5 * SECOND;
  const clips = range(60).map((count) => start + count * CLIP_DURATION);
  demo.setRecordings(FIELD_STATION, { camera: MAIN_ENTRANCE }, [{ start: start - MINUTE, end, flags: 0 }]);
  demo.setClips(
    FIELD_STATION,
    MAIN_ENTRANCE,
    clips.map((start) => ({ start, end: start + CLIP_DURATION })),
  );
  await search(page);
  const playUntil = (time: number) => expect.poll(() => readTime(page), PATIENCE).toBeGreaterThan(time);
  await playUntil(end + 2 * SECOND); // as the cloud has it

  await button(page, 'New Search').click();
  await button(page, 'Cameras').click();
  await page.getByText('Front door', { exact: true }).click();
  await button(page, 'Yes').click();
  await button(page, 'Apply').click();
  await page.getByText('Server Time (GMT+1:00)').waitFor();
  expect(await readStart(page)).toBe(start + 60 * MINUTE);
  await search(page);

  for (const recorder of [FIELD_STATION, NORTH_GATE]) demo.hold({ path: '*', recorder });
  await button(page, 'New Search').click();
  await openPreviousSearches(page);
  await button(page, 'Main Entrance').click();
  await search(page);
  await playUntil(start + SECOND);
  const ofCloud = await share(device, 'Main Entrance');
  const { firstNumber = 0 } = demo.numberedCameras().find(({ name }) => name === 'Main Entrance') ?? {};
  const place = frameNumberAt(ofCloud.time % CLIP_DURATION, FRAME_RATE);
  expect(isOfSecond(ofCloud.number, firstNumber + place)).toBe(true);

  await device.load();
  await button(page, 'Dismiss').click();
  await openPage(page, 'Search');
  await openPreviousSearches(page);
  await page.getByText('Waiting for North Gate').waitFor();
  for (const recorder of [FIELD_STATION, NORTH_GATE]) demo.release({ path: '*', recorder });
  await button(page, 'Front door').click();
  await search(page);
  await playUntil((await readTime(page)) + SECOND);
  const ofRecorder = await share(device, 'Front door');
  expect(isOfSecond(ofRecorder.number, frameNumberAt(ofRecorder.time, FRAME_RATE))).toBe(true);

  await pick(page, 'Front door');
  await chooseLayout(page, '1 panel');
  await search(page);
  const earlier = await dragTimeline(page, 150);
  await page.getByText('"Play" searches there').waitFor();
  await button(page, 'Play').click();
  const left = await pause(page);
  expect(left).toBeGreaterThanOrEqual(earlier);
  for (const event of ['pause', 'resume'] as const) await device.announce(event); // as by a call
  await title(page, 'Live').waitFor();
  await button(page, 'Continue').click();
  const found = await pause(page);
  expect(found).toBeGreaterThanOrEqual(left);
  expect(found).toBeLessThan(left + MINUTE);
  expect(device.crashes).toEqual([]);
});
