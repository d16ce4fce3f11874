/*
 * Runs the whole search page in a browser against a demo recorder that answers as version 9.6. The
 * tests judge playback by two things: the second at which the search store stands, counted from a
 * fixed hour, and the number of requests that have reached the search address. Answers can be
 * held, released or made to fail, which lets a test act while a search is under way. The search
 * made by `open` counts as the first, so each expected number includes it.
 */
import { PLAYBACK_ENGINES, RendererContextWrapper } from '@brinmoor/renderer';
import { StrictMode } from 'react';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from '../../../../../test/browser/render';
import { connectToDemo } from '../../../../../test/browser/searchRecorder';
import * as KZWEB2 from '../../../api-v2';
import SearchActions from '../../actions/SearchActions';
import { selectSource } from '../../panels/selectSource';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import SearchStore from '../../stores/SearchStore';
import { Camera } from '../../types/Camera';
import { SearchManager } from '../../utils/managers/SearchManager';
import { beginDrag, dragToTime, endDrag, goToTime } from '../../utils/search/goToTime';
import { playFrom } from '../../utils/search/playFrom';
import { SearchPage } from './SearchPage';

const { urls } = KZWEB2;

/** Seconds into an hour not long ago. */
const HOUR = new Date().setUTCHours(new Date().getUTCHours() - 2, 0, 0, 0);
const at = (seconds: number) => new Date(HOUR + seconds * 1000);
/**
 * Gives NaN while the store has no time. NaN passes no comparison, so the polls below simply go on
 * waiting.
 */
const getSecond = () => ((SearchStore.getTime()?.getTime() ?? Number.NaN) - HOUR) / 1000;

const tap = (name: string) => page.getByRole('button', { name, exact: true }).click();

/** Plays a quarter of an hour of a camera from a web service of version 9.6. The seconds from 590 to 600 are missing. */
async function open() {
  const { demo, cameras } = await connectToDemo({ recorders: ['testRoom'], version: '9.6.0.0' });
  const manager = new SearchManager();
  onTestFinished(() => manager.cleanup());
  SearchActions.getSearch({ items: [new Camera(cameras[0])], start: at(0), end: at(900) });
  render(
    <StrictMode>
      <RendererContextWrapper playbackEngines={[...PLAYBACK_ENGINES]} onSelectSource={selectSource}>
        <div style={{ height: 600 }}>
          <SearchPage />
        </div>
      </RendererContextWrapper>
    </StrictMode>,
  );
  // Only from here on is playback surely running. Notes are taken after this, so they hold nothing
  // of the time before it began.
  await expect.poll(getSecond).toBeGreaterThan(2);
  const seconds: number[] = [];
  onTestFinished(SearchStore.listen(() => seconds.push(getSecond())));
  const countSearches = async () => (await demo.requests(urls.search)).length;
  return { demo, seconds, countSearches };
}

test('an older web service plays on from where it stands, and is asked for no other search', async () => {
  const { countSearches } = await open();
  await tap('Pause');
  const paused = getSecond();
  await tap('Play');
  await expect.poll(getSecond).toBeGreaterThan(paused + 1);
  // The upper bound catches a leap forward, and the count below catches a search made anew.
  expect(getSecond()).toBeLessThan(paused + 5);
  expect(await countSearches()).toBe(1);
});

test('after a seek it plays as it was last told, and no time from before shows up meanwhile', async () => {
  const { demo, seconds, countSearches } = await open();
  // The search of the seek stays unanswered until the release, so the tap on Play falls into the
  // wait.
  await demo.hold(urls.search);
  beginDrag();
  dragToTime(at(3));
  dragToTime(at(200));
  endDrag();
  // One from `open` and one for the whole drag: moving to 3 and then to 200 costs no search each.
  await expect.poll(countSearches).toBe(2);
  await tap('Play');
  await demo.release(urls.search);
  await expect.poll(getSecond).toBeGreaterThan(202);
  // Looks only at notes from the first 200 on. An old time such as 3 among them would lower the
  // minimum.
  expect(Math.min(...seconds.slice(seconds.indexOf(200)))).toBe(200);
  expect([PanelStore.getPlaybackSpeed('search'), await countSearches()]).toEqual([1, 2]);
});

test('a drag that ends where it began plays there, though it has ended a search for that time', async () => {
  const { demo, countSearches } = await open();
  await demo.hold(urls.search);
  playFrom(at(-60));
  await expect.poll(countSearches).toBe(2);
  beginDrag();
  endDrag();
  // The first is from `open`, the second from `playFrom`, and the third from the drag, though it
  // asks for the same time.
  await expect.poll(countSearches).toBe(3);
  await demo.release(urls.search);
  await expect.poll(SearchStore.isSeeking).toBe(false);
  expect(SearchStore.getSearch()?.start).toEqual(at(-60));
});

test('a seek that fails says so, and playback goes on where the picture stands', async () => {
  const { demo, seconds } = await open();
  await demo.answer(urls.search, { status: 500 });
  await tap('Forward ten seconds');
  await expect.poll(() => ApplicationStore.getActiveSnackbar()?.message).toMatch(/cannot be played from/);
  const back = getSecond();
  // The notes hold the time that was wanted, further on than the one to which playback fell back.
  expect(back).toBeLessThan(Math.max(...seconds));
  await expect.poll(getSecond).toBeGreaterThan(back + 1);
});

test('a gap is passed over by one more search', async () => {
  const { countSearches } = await open();
  // This seek is the second search. Playback reaches the gap at 590 two seconds later, and getting
  // past 600 takes the third.
  goToTime(at(588), 1);
  await expect.poll(getSecond).toBeGreaterThan(602);
  expect(await countSearches()).toBe(3);
});
