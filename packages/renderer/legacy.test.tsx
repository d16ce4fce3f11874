/*
 * Plays two recorded cameras as one group by way of an older web service, where speeds and steps
 * are commands sent by request. `startOlderService` sets up the room, two viewers and an empty
 * render; `searchFrom` finds the recordings and gives a function that redraws the group, so a
 * change of speed is nothing but a new prop. The tests hold three records against each other: the
 * frames the viewers saw, the times the group reported and the requests the service received.
 */
import { createRef } from 'react';
import { expect, test } from 'vitest';
import { LegacySearchPlayerGroup } from './components/LegacySearchPlayerGroup';
import type { LegacySearchPlayerGroupHandle } from './index';
import { at, between, findRecordings } from './testing/testRecording';
import { type Demo, FRAME_RATE, frameNumberAt, render, startTestRoom, urls } from './testing/testRoom';
import { Renderer, Viewer } from './testing/Viewer';
import { watchResources } from './testing/watchResources';

const numberAt = (time: number) => frameNumberAt(time, FRAME_RATE);

async function startOlderService(version = '9.6.0.0') {
  const { demo, host, camera } = await startTestRoom({ version });
  const leftOpen = watchResources();
  const viewers = [new Viewer(), new Viewer()] as const;
  const handle = createRef<LegacySearchPlayerGroupHandle>();
  const times: number[] = [];
  const { redraw, unmount } = render(null);

  /** Opens a search from a second on, and gives the way to play it at a speed. */
  const searchFrom = async (second: number) => {
    const range = between(second, 500);
    const { id, lists } = await findRecordings(
      [camera(1), camera(2)],
      range,
      'http-polling-transcoded-jpeg',
      true,
    );
    return (speed: number) =>
      redraw(
        <Renderer>
          <LegacySearchPlayerGroup
            ref={handle}
            {...range}
            host={host}
            searchId={id}
            speed={speed}
            onTimeUpdate={(time) => times.push(+time)}
          >
            {viewers[0].panel(lists[0])}
            {viewers[1].panel(lists[1])}
          </LegacySearchPlayerGroup>
        </Renderer>,
      );
  };
  // Works only while the group stands: it first waits until nothing is under way, so that the last
  // reported time is final, and then wants both viewers to show the frame of just that time.
  const bothShowTheTime = async () => {
    await expect.poll(leftOpen).toEqual([]);
    const number = numberAt(times.at(-1) ?? 0);
    await expect.poll(() => viewers.map(({ frame }) => frame?.number)).toEqual([number, number]);
    return number;
  };
  return { demo, host, viewers, handle, times, searchFrom, bothShowTheTime, leftOpen, unmount };
}

/**
 * The speed is the last part of the path, in percent: one that ends in `/200` gives '200', for
 * speed 2. Other requests fall out as empty arrays.
 */
const speedsSentTo = async (demo: Demo) =>
  (await demo.requests()).flatMap(({ path }) =>
    path.startsWith(urls.speed) ? path.slice(urls.speed.length + 1) : [],
  );

test.each(['9.6.0.0', '7.5.0.0'])(
  'the search of version %s is stopped, played, stepped and left',
  async (version) => {
    const { demo, viewers, handle, times, searchFrom, bothShowTheTime, leftOpen, unmount } =
      await startOlderService(version);
    const playAt = await searchFrom(10);
    playAt(0);
    await viewers[0].reaches('ok');
    const first = await bothShowTheTime();

    playAt(2);
    await expect.poll(() => times.at(-1)).toBeGreaterThan(at(14));
    // The recorder moves on while its answers travel, so on a busy machine not every frame is close to its time.
    const isOnTime = ({ number, time }: { number: number; time: number }) =>
      time > at(14) && Math.abs(number - numberAt(time)) < FRAME_RATE;
    await expect.poll(() => viewers[0].frames.some(isOnTime)).toBe(true);

    playAt(0);
    const paused = await bothShowTheTime();
    expect(paused).toBeGreaterThan(first);
    handle.current?.stepForward();
    handle.current?.stepForward();
    handle.current?.stepForward();
    handle.current?.stepBackward();
    // The step back is asked for last. Without this wait, the next check could look before the
    // steps have gone out. Three forward and one back make two frames.
    await expect.poll(() => demo.requests(`${urls.step}/-1`)).toHaveLength(1);
    expect(await bothShowTheTime()).toBe(paused + 2);

    playAt(1);
    await viewers[1].nextFrames();
    unmount();
    // The last 0 comes from unmounting, since `playAt(0)` isn't called again: a group that leaves
    // stops the recorder.
    await expect.poll(() => speedsSentTo(demo)).toEqual(['0', '200', '0', '100', '0']);
    await expect.poll(leftOpen).toEqual([]);
  },
);

test('a new search takes the place of the old one, and shows its frame although the group stands', async () => {
  const { viewers, searchFrom, bothShowTheTime } = await startOlderService();
  (await searchFrom(10))(0);
  await viewers[0].reaches('ok');
  // The speed stays 0, so it is the new search alone that must bring a picture.
  (await searchFrom(300))(0);
  await expect.poll(() => viewers[0].frame?.time).toBeGreaterThanOrEqual(at(300));
  await bothShowTheTime();
});

test('a pause never overtakes the command to play', async () => {
  const { demo, searchFrom, leftOpen, host } = await startOlderService();
  await demo.delay(`${urls.speed}/100`, 300);
  const playAt = await searchFrom(10);
  playAt(1);
  // The pause must come while the answer to this command is still held back, or there would be
  // nothing to overtake.
  await expect.poll(() => speedsSentTo(demo)).toEqual(['100']);
  playAt(0);
  await expect.poll(leftOpen).toEqual([]);
  const [{ query = [] } = {}] = await demo.requests(`${urls.speed}/0`);
  // Asked without a speed, the service tells the one that is set. The query is that of the pause,
  // so both concern the same search.
  expect(await (await fetch(`${host}${urls.speed}?${new URLSearchParams(query)}`)).text()).toBe('0');
});

test('while the network is gone the players say so, and the speed is set once it is back', async () => {
  const { demo, viewers, searchFrom } = await startOlderService();
  const playAt = await searchFrom(10);
  await demo.setOffline(true);
  playAt(2);
  await viewers[0].reaches('sourcesExhausted');
  await demo.setOffline(false);
  await viewers[0].reaches('ok');
  await expect.poll(() => speedsSentTo(demo)).toEqual(['200']);
});
