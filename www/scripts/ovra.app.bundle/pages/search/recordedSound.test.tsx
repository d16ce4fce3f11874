import { PLAYBACK_ENGINES, RendererContextWrapper } from '@brinmoor/renderer';
import { StrictMode } from 'react';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { readTimeCode } from '../../../../../demo/sound/timeCode';
import { resultsOf } from '../../../../../test/browser/answerOf';
import { playHabit } from '../../../../../test/browser/playHabit';
import { render } from '../../../../../test/browser/render';
import { connectToDemo } from '../../../../../test/browser/searchRecorder';
import { tapSound } from '../../../../../test/browser/tapSound';
import { tellNoHeardTime } from '../../../../../test/inside/habits/sound';
import * as KZWEB2 from '../../../api-v2';
import SearchActions from '../../actions/SearchActions';
import { AudioPlaybackController } from '../../libs/audio/AudioPlaybackController';
import { AudioRequest, AudioRequestSource } from '../../libs/audio/AudioRequest';
import { RequestStatusTypes } from '../../libs/RequestStatusTypes';
import { selectSource } from '../../panels/selectSource';
import PanelStore from '../../stores/PanelStore';
import SearchStore from '../../stores/SearchStore';
import { AudioDevice } from '../../types/AudioDevice';
import { Camera } from '../../types/Camera';
import { SearchManager } from '../../utils/managers/SearchManager';
import { goToTime } from '../../utils/search/goToTime';
import { SearchPage } from './SearchPage';

const { urls } = KZWEB2;

/** The microphone of the test room, whose sound tells its time, is silent for the last two of so many seconds. */
const ROUND = 70_000;
const SILENCE = 2000;

/** After so many milliseconds all the gaps of the test room, the long ones too, come back to where they stood. */
const ALL_ROUNDS = 54_600_000;

/** Some hours ago. Whatever the time is now, the next long gap begins nearly ten minutes later. */
const START = Math.floor(Date.now() / ALL_ROUNDS - 1) * ALL_ROUNDS;
const at = (seconds: number) => new Date(START + seconds * 1000);

/** Milliseconds: two frames of a camera. */
const TWO_FRAMES = 2000 / 15;

/** Both in milliseconds since 1970. */
type Moment = { isPlaying: boolean; shown: number; heard: number | undefined };

const getClock = () => PanelStore.getPlayer('search')?.clock;

/** Notes where the pictures stand, to compare it with what is heard. */
function watchClock() {
  const log: { at: number; time: number; speed: number; since: number }[] = [];
  const note = () => {
    const { time = 0, speed = 0 } = getClock() ?? {};
    const [now, last] = [performance.now(), log.at(-1)];
    const goesOn = last?.speed === speed && Math.abs(last.time + (now - last.at) * speed - time) < 20;
    log.push({ at: now, time, speed, since: goesOn ? last.since : now });
    frame = requestAnimationFrame(note);
  };
  let frame = requestAnimationFrame(note);
  onTestFinished(() => cancelAnimationFrame(frame));
  return (moment: number) => log.findLast(({ at }) => at <= moment);
}

type Played = { version?: string; isAlone?: boolean; frequency?: number };

/** Plays a search of a camera and the microphone, or of one of them. */
async function open({ version, isAlone = false, frequency = 8000 }: Played) {
  const tap = tapSound();
  const { demo, server, cameras } = await connectToDemo({ recorders: ['testRoom'], version });
  const audio = [{ id: '2', name: 'Time', enabled: true, format: 0, input: true, output: false, frequency }];
  await demo.answer({ path: urls.audio, action: 'list' }, { body: { success: true, audio } });
  const [devices] = await resultsOf<[KZWEB2.AudioDevice[]]>((done) => server.getAudioDevices(done));
  const microphone = devices.find(({ name }) => name === 'Time');
  if (!microphone) throw new Error('There is no microphone.');
  const manager = new SearchManager();
  onTestFinished(() => manager.cleanup());
  const items = [...(isAlone ? [] : [new Camera(cameras[0])]), new AudioDevice(microphone)];
  SearchActions.getSearch({ items, start: at(0), end: at(900) });
  const { unmount } = render(
    <StrictMode>
      <RendererContextWrapper playbackEngines={[...PLAYBACK_ENGINES]} onSelectSource={selectSource}>
        <div style={{ height: 600 }}>
          <SearchPage />
        </div>
      </RendererContextWrapper>
    </StrictMode>,
  );
  // Until something was found, the players of the search before this one may run, and then playback begins anew.
  await expect.poll(SearchStore.getSearchRequestState).toBe(RequestStatusTypes.succeeded);
  const stateAt = watchClock();

  /** Gives what was heard since the last call, but for the two frames after each change. */
  const take = (): Moment[] => {
    const { samples, rate, time } = tap.take() ?? { samples: [], rate: 1, time: 0 };
    const moments: Moment[] = [];
    for (
      let index = Math.round(rate / 50);
      index < samples.length - rate / 50;
      index += Math.round(rate / 50)
    ) {
      const now = time + (index / rate) * 1000;
      const state = stateAt(now);
      if (!state || now - state.since < TWO_FRAMES) continue;
      const shown = state.time + (now - state.at) * state.speed;
      moments.push({ isPlaying: state.speed > 0, shown, heard: readTimeCode(samples, rate, index, shown) });
    }
    return moments;
  };
  return {
    microphone,
    unmount,
    /** Waits until playback has passed a time, and gives what was heard on the way. */
    async playTo(seconds: number): Promise<Moment[]> {
      await expect.poll(() => getClock()?.time).toBeGreaterThan(at(seconds).getTime());
      return take();
    },
    take,
  };
}

const isHeard = ({ heard }: Moment) => heard !== undefined;

/** Waits until the sound keeps to the pictures. On a busy machine it stumbles now and then, and catches up. */
const seeInStep = (take: () => readonly Moment[]) =>
  expect
    .poll(
      () => {
        const distances = take()
          .filter(isHeard)
          .map(({ shown, heard = 0 }) => Math.abs(heard - shown));
        const inStep = distances.filter((distance) => distance < TWO_FRAMES);
        return distances.length > 10 ? inStep.length / distances.length : 0;
      },
      { interval: 500 },
    )
    .toBeGreaterThan(0.7);

test.each([
  { what: 'beside a camera' },
  { what: 'beside a camera of an older web service', version: '9.6.0.0' },
  { what: 'alone', isAlone: true },
  { what: 'in a browser that does not tell what is heard', habit: tellNoHeardTime },
])('recorded sound $what keeps to the time through seeks and a pause', async ({ habit, ...search }) => {
  const { take } = await open(search);
  if (habit) playHabit(habit);
  await seeInStep(take);
  for (const seconds of [200, 100]) {
    goToTime(at(seconds), 1);
    // Whichever place it comes from is further away, and a busy page may be seconds beyond the new one by now.
    await expect.poll(() => Math.abs((getClock()?.time ?? 0) - at(seconds).getTime())).toBeLessThan(60_000);
    take(); // what was heard before
    await seeInStep(take);
  }
  goToTime(at(102), 0);
  await expect.poll(() => getClock()?.speed).toBe(0);
  const paused: Moment[] = [];
  await expect.poll(() => paused.push(...take().filter(({ isPlaying }) => !isPlaying))).toBeGreaterThan(20);
  expect(paused.some(isHeard)).toBe(false);
});

test('where nothing was recorded there is silence, and after it the sound is back in its place', async () => {
  const { playTo, take } = await open({});
  await expect.poll(() => getClock()?.speed).toBe(1);
  const gap = { start: ROUND - SILENCE, end: ROUND };
  goToTime(at(gap.start / 1000 - 1), 1);
  const moments = (await playTo(gap.end / 1000 + 1)).map((moment) => ({
    ...moment,
    second: moment.shown - START,
  }));
  const inGap = moments.filter(
    ({ second }) => second > gap.start + TWO_FRAMES && second < gap.end - TWO_FRAMES,
  );
  expect([inGap.length > 0, inGap.some(isHeard)]).toEqual([true, false]);
  await seeInStep(take);
});

test('sound goes on without the timeline, and leaves with its page', async () => {
  // The pictures of a busy machine come late, and hold up the time.
  const { playTo, take, unmount, microphone } = await open({ isAlone: true });
  await playTo(1);
  await page.getByRole('button', { name: 'Toggle Metadata' }).click();
  take();
  await expect.poll(() => take().some(isHeard)).toBe(true);
  goToTime(at(4), 0);
  await expect.poll(() => AudioPlaybackController.isActive()).toBe(false);
  unmount();
  expect(AudioPlaybackController.activeRequest).toBe(undefined);
  // Whatever is heard next has nothing to do with how the search stood.
  AudioPlaybackController.play(new AudioRequest(new AudioRequestSource(microphone)));
  onTestFinished(() => AudioPlaybackController.stop());
  expect(AudioPlaybackController.isActive()).toBe(true);
});

test('the user is told once that a microphone can not be listened to, and again when they play it anew', async () => {
  const reports: string[] = [];
  onTestFinished(AudioPlaybackController.listen(({ kind }) => reports.push(kind)));
  await open({ frequency: 0 });
  const playOn = (seconds: number) =>
    expect.poll(() => getClock()?.time).toBeGreaterThan(at(seconds).getTime());
  await playOn(2);
  expect(reports).toEqual(['unplayable']);
  goToTime(at(2), 0);
  await expect.poll(() => getClock()?.speed).toBe(0);
  goToTime(at(2), 1);
  await playOn(4);
  expect(reports).toEqual(['unplayable', 'unplayable']);
});
