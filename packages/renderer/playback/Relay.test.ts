/*
 * Plays a poor small stream through a relay, hands over to a larger one that does no better, and
 * checks how the relay gives it up. Both streams are driven by hand: the relay's play call hands
 * over a task, and show feeds pictures to it under a faked clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Candidate } from '../engines/candidates';
import type { Task } from '../engines/Engine';
import { LiveGroup } from '../groups/LiveGroup';
import { liveSource } from '../page/sources';
import { Screen } from '../screen/Screen';
import { Health } from './Health';
import { Relay } from './Relay';

// Microtasks stay real, since openStream starts a candidate in one, and the test has to await it.
beforeEach(() => void vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'] }));
afterEach(() => void vi.useRealTimers());

/** A stream that shows a picture whenever it is told to. */
function createStream(height: number) {
  let task: Task | undefined;
  const size = { width: (height * 16) / 9, height };
  const camera = { host: 'http://gate.example/', session: '1', id: height, fps: 10, ...size };
  const candidate: Candidate = {
    source: liveSource('websocket-h264', camera),
    engineId: 'live/x-kzws-H264/websocket-mse',
    play: (given) => {
      task = given;
    },
  };
  return { candidate, show: () => task?.show(document.createElement('video'), performance.now()) };
}

test('a larger stream that plays no better than a bad one is set aside', async () => {
  const [small, large] = [createStream(180), createStream(360)];
  const [onTooMuch, onNextFailure, ignore] = [vi.fn(), vi.fn(), () => {}];
  const relay = new Relay(small.candidate, {
    group: new LiveGroup(),
    screen: new Screen(document.createElement('canvas')),
    measure: ({ source }) => new Health(source),
    listeners: {
      onFrame: ignore,
      onNothingRecorded: ignore,
      onPostponed: ignore,
      onUnreadable: ignore,
      onMissing: ignore,
      onLate: ignore,
      onFailure: ignore,
    },
    onSuccession: ignore,
    onTooMuch,
    onNextFailure,
  });
  const play = async (...streams: { show(): void }[]) => {
    await Promise.resolve(); // by then they are open
    // Frames come 4 s apart from cameras given as ten a second, so neither stream plays well. Each
    // call covers 20 s.
    for (let count = 0; count < 5; count++) {
      for (const { show } of streams) show();
      vi.advanceTimersByTime(4000);
    }
  };
  await play(small);
  relay.handOverTo(large.candidate);
  await play(small, large);
  relay.end();
  // The present stream played badly, so its trial has no guard. The larger one therefore ends
  // through giveUpNext, and not through giveWay, which would have called onTooMuch.
  expect(onNextFailure.mock.calls).toEqual([[large.candidate, 'broken']]);
  expect(onTooMuch).not.toHaveBeenCalled();
});
