/*
 * Saves pictures from searches of a demo system and checks what would reach the user's disk.
 * `playSearch` builds a search of which one camera has recordings and the other has none, and
 * catches the links that would start a download. The tests then publish `startImageDownload` and
 * look at the caught links, at the alerts and at the requests that the demo has received. Frame
 * numbers and owners are read back from the pixels, so a picture can be compared with the name it
 * was saved under.
 */
import { Clock } from '@brinmoor/recordings';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { frameNumberAt, readFrameNumber } from '../../../../../demo/frameNumbers';
import { readFrameOwner } from '../../../../../demo/frameOwners';
import { resultsOf } from '../../../../../test/browser/answerOf';
import { pixelsOf } from '../../../../../test/browser/pixelsOf';
import { urls } from '../../../api-v2/head/urls';
import { getSearch } from '../../../api-v2/search/getSearch';
import type { Search } from '../../../api-v2/video/Search';
import { publish, subscribe } from '../../core/bus';
import { dateString, timeString } from '../../core/dates';
import { playState } from '../../core/types';
import { state } from '../../state/state';
import { loadSystem } from '../../systems/loadSystem';
import { startDemoSystems } from '../../systems/testing/startDemoSystems';
import { tellSearched } from '../../systems/testing/tellSearched';
import { ImageSaver } from './ImageSaver';

const MINUTE = 60_000;

// One saver serves all tests. It subscribes when it is made and has no way to leave the bus, so a
// second one would save each picture twice.
new ImageSaver();
// The search controller's part.
subscribe('changePlayState', () => state.search?.setSpeed(() => {}, 0));

/** A search that plays two cameras, of which only the first has recorded anything. Files are caught before they are saved. */
async function playSearch(version?: string) {
  const { demo, first } = await startDemoSystems({ recorders: ['testRoom'], version });
  await loadSystem(first);
  const cameras = first.cameras.slice(0, 2);
  // A full minute, an hour ago: at 12:34:56 the stretch runs from 11:34:00 to 11:44:00. The names
  // below are counted in seconds from here.
  const start = Math.floor(Date.now() / MINUTE) * MINUTE - 60 * MINUTE;
  const stretch = { start, end: start + 10 * MINUTE, flags: 0 };
  await demo.setRecordings(first.server.id, { camera: 1 }, [stretch]);
  await demo.setRecordings(first.server.id, { camera: 2 }, []);
  const span = [new Date(start), new Date(stretch.end)] as const;
  [state.search] = await resultsOf<[Search]>((callback) => getSearch(callback, cameras, ...span));
  const saved: HTMLAnchorElement[] = [];
  // The mock keeps the browser from downloading. The link itself is kept, as it holds both the
  // picture (`href`) and the file name (`download`).
  const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (
    this: HTMLAnchorElement,
  ) {
    saved.push(this);
  });
  // The state and the prototype of the links are shared by all tests, so what is set here must be
  // undone even where a test fails.
  onTestFinished(() => {
    tellSearched([]);
    state.search = undefined;
    state.playState = playState.play;
    click.mockRestore();
  });
  return { demo, cameras, others: first.cameras.slice(2), start, saved };
}

test.each<{ what: string; speed: number; pause: number; next: number; version?: string }>([
  { what: 'pauses at once', speed: 100, pause: 0, next: 0 },
  { what: 'pauses late, though everybody has heard of that already', speed: 6400, pause: 400, next: 0 },
  { what: 'the user plays on at once', speed: 100, pause: 0, next: 800 },
  { what: 'pauses late on an older web service', speed: 6400, pause: 400, next: 0, version: '9.6.0.0' },
])('the picture of a search that $what is saved under its camera and time', async (playing) => {
  const { demo, cameras, start, saved } = await playSearch(playing.version);
  state.search?.setSpeed(() => {}, playing.speed);
  state.playState = playState.pause;
  await demo.delay(`${urls.speed}/0`, playing.pause);
  // Pictures are held up half as long as the pause: with 400 ms for the pause, a picture asked for
  // at the same time is answered after 200 ms, while the pause is still unanswered.
  await demo.delay(urls.video, playing.pause / 2);
  const [camera] = cameras;
  if (!camera) throw new Error('The test room has cameras.');
  const clock = new Clock(5.5);
  tellSearched([camera], { clock });
  publish('startImageDownload', camera);
  if (playing.next) state.search?.setSpeed(() => {}, playing.next);
  camera.id = 2; // the record of a digital-PTZ view stands for the next one as soon as the user goes on
  await expect.poll(() => saved.length).toBe(1);

  const picture = new Image();
  picture.src = saved[0]?.href ?? '';
  await picture.decode();
  const pixels = pixelsOf(picture);
  // The record got the id 2 after the picture was asked for. Owner 1 shows that the saver has
  // worked with its own copy.
  expect(readFrameOwner(pixels).camera).toBe(1);
  // One name for each second of the ten minutes, written as the saver should write it by a clock
  // of 5.5 hours. The place of a name in the list is therefore its second.
  const names = Array.from({ length: 600 }, (_, second) => {
    const time = new Date(start + 1000 * second);
    return `${camera.name}-${dateString(time, clock)}-${timeString(time, clock)} GMT+5:30.jpg`.replaceAll(
      /[/:]/g,
      '-',
    );
  });
  const second = names.indexOf(saved[0]?.download ?? '');
  // A name is exact to the second, so the frame may be that of any of its 1000 milliseconds.
  const times = Array.from({ length: 1000 }, (_, millisecond) => start + 1000 * second + millisecond);
  expect(times.map((time) => frameNumberAt(time, 15))).toContain(readFrameNumber(pixels));
  const asked = [...(await demo.requests(urls.video)), ...(await demo.requests(urls.searchVideo))];
  expect(new Set(asked.map(({ query }) => new Map(query).get('format')))).toEqual(new Set(['jpeg'])); // the camera's own
});

// Two ways to have no picture: the second camera belongs to the search but has an empty recording,
// the other one isn't part of the search at all.
test.each([
  { what: 'that has recorded nothing', find: ({ cameras }: Playing) => cameras[1] },
  { what: 'that is not searched', find: ({ others }: Playing) => others[0] },
])('of a camera $what there is no picture, and the user is told', async ({ find }) => {
  const playing = await playSearch();
  const camera = find(playing);
  if (camera) publish('startImageDownload', camera);
  await expect
    .element(page.getByRole('alertdialog'))
    .toHaveTextContent('No image available at current position.');
  await page.getByRole('button', { name: 'OK' }).click();
  expect(playing.saved).toEqual([]);
});

// Here nobody knows whether there is a picture. `#save` rejects instead of returning false, which
// must lead to another message than a gap in the recordings.
test.each([
  { what: 'the picture is refused', path: urls.video, answer: { status: 500 } },
  { what: 'the search is lost', path: urls.speed, answer: { status: 403 } },
] as const)('where $what, nobody is told that there is none', async ({ path, answer }) => {
  const { demo, cameras, saved } = await playSearch();
  await demo.answer(path, answer);
  if (cameras[0]) publish('startImageDownload', cameras[0]);
  await expect.element(page.getByRole('alertdialog')).toHaveTextContent('Loading has failed');
  await page.getByRole('button', { name: 'OK' }).click();
  expect(saved).toEqual([]);
});

type Playing = Awaited<ReturnType<typeof playSearch>>;
