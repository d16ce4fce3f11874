/*
 * Spoils what a demo server sends, or how the page receives it, and checks which states a player
 * passes through and whether it recovers. A test starts a room, renders a player, steers the
 * server through `demo` and waits for the viewer, which keeps the states and frames it has seen.
 * The server's list of requests tells what the picture can't: which candidate was tried, how often
 * and when. Where a player has to fail from its first request on, the answer is set before it is
 * rendered.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import type { Answer } from '../../demo/steering';
import { type PlaybackState, PlayerGroup, type Source } from './index';
import { request } from './network/request';
import { type Kind, liveSource } from './page/sources';
import { render, setHidden, shortenPatience, startTestRoom, urls } from './testing/testRoom';
import { Renderer, Viewer } from './testing/Viewer';
import { watchResources } from './testing/watchResources';
import { LIVE_DELAY, SET_ASIDE } from './tuning';

const H264 = 'websocket-h264';
const STREAMED = 'websocket-jpeg';
const POLLED = 'http-polling-jpeg';

/**
 * `change` draws the same tree again with other sources or another speed, so the player stays
 * mounted and has to cope with the change.
 */
function show(sources: Source[]) {
  const viewer = new Viewer();
  const log: string[] = [];
  const draw = (list: Source[], speed: number) => (
    <Renderer logger={{ debug: (text) => log.push(text) }}>
      <PlayerGroup speed={speed}>{viewer.panel(list)}</PlayerGroup>
    </Renderer>
  );
  const { redraw } = render(draw(sources, 1));
  return { viewer, log, change: (list: Source[], speed = 1) => redraw(draw(list, speed)) };
}

/**
 * Returns once frames are shown, so what a test does next hits a player that is already running.
 */
async function play(kind: Kind) {
  const room = await startTestRoom();
  const shown = show([liveSource(kind, room.camera())]);
  await shown.viewer.nextFrames();
  return { ...room, ...shown };
}

test.each<{ kind: Kind; fault: string; answer: Answer; state: PlaybackState }>([
  { kind: H264, fault: 'refused', answer: { status: 403 }, state: 'retrievalError' },
  { kind: STREAMED, fault: 'dropped', answer: { fault: 'drop' }, state: 'retrievalError' },
  { kind: POLLED, fault: 'refused', answer: { status: 404 }, state: 'retrievalError' },
  { kind: POLLED, fault: 'without a picture', answer: { status: 503 }, state: 'noVideoAvailable' },
  { kind: POLLED, fault: 'cut', answer: { fault: 'cut' }, state: 'retrievalError' },
  { kind: POLLED, fault: 'a web page', answer: { body: '<h1>Log in</h1>' }, state: 'retrievalError' },
  {
    kind: POLLED,
    fault: 'rubbish',
    answer: { body: 'x', headers: { 'Content-Type': 'image/jpeg' } },
    state: 'retrievalError',
  },
  { kind: H264, fault: 'never answered', answer: { fault: 'silence' }, state: 'timeout' },
  { kind: POLLED, fault: 'never answered', answer: { fault: 'silence' }, state: 'timeout' },
])('$kind that is $fault says $state, and heals', async ({ kind, answer, state }) => {
  const { demo, camera } = await startTestRoom();
  // The rows that expect another state get 10 s, so that a timeout doesn't get in before the
  // failure they are about.
  shortenPatience({ silence: state === 'timeout' ? 1500 : 10_000 });
  await demo.answer(urls.video, answer);
  const { viewer } = show([liveSource(kind, camera())]);
  await viewer.reaches('sourcesExhausted');

  await demo.release(urls.video);
  await viewer.nextFrames();
  // The whole history is compared: healing leads straight from 'sourcesExhausted' to 'ok', with no
  // 'awaiting' in between.
  expect(viewer.states).toEqual(['awaiting', state, 'sourcesExhausted', 'ok']);
});

// The first source says streamed JPEG but has the address of the H.264 stream. The log shows which
// candidate each state belongs to, which the states alone would not.
test('a stream of another media type than it says gives way to the next candidate', async () => {
  const { camera } = await startTestRoom();
  const { viewer, log } = show([
    { ...liveSource(STREAMED, camera()), src: liveSource(H264, camera()).src },
    liveSource(POLLED, camera()),
  ]);
  await viewer.nextFrames();
  expect(log).toEqual([
    'websocket-jpeg by live/x-kzws-JPEG/websocket: awaiting',
    'websocket-jpeg by live/x-kzws-JPEG/websocket: retrievalError',
    'http-polling-jpeg by live/x-kzws-JPEG/http-polling: ok',
  ]);
});

test('an address that the browser rejects is a failure like any other', async () => {
  const { camera } = await startTestRoom();
  // A space makes the host invalid. The constructor of a WebSocket throws on such an address,
  // where other failures arrive as events.
  const broken = { ...camera(), host: 'http://no such host/' };
  const { viewer } = show([
    liveSource(H264, broken),
    liveSource(POLLED, broken),
    liveSource(STREAMED, camera()),
  ]);
  await viewer.nextFrames();
  // Two candidates fail one after the other, yet a single 'retrievalError' is seen.
  expect(viewer.states).toEqual(['awaiting', 'retrievalError', 'ok']);
});

/** Lets what sockets bring wait as long as on a page that is far too busy, from `begin` to `end`. */
function delayMessages() {
  // The browser's own setter is kept, because the spy takes its place and still needs it to
  // install the handlers.
  const onmessage = Object.getOwnPropertyDescriptor(WebSocket.prototype, 'onmessage');
  const waiting: (() => void)[] = [];
  let isBusy = false;
  let lateCount = 0;
  const spy = vi.spyOn(WebSocket.prototype, 'onmessage', 'set').mockImplementation(function (
    this: WebSocket,
    handle,
  ) {
    const handleLate = (event: MessageEvent) => {
      // Checked at the time of delivery: `receiveFrames` clears its handler on abort, and a
      // message that waited until then must not reach it.
      const handOver = () => this.onmessage === handleLate && handle?.call(this, event);
      if (!isBusy) return handOver();
      waiting.push(handOver);
      // Each timer hands over the oldest message, not necessarily its own, which keeps them in
      // order. After `end` it finds an empty list and only counts.
      setTimeout(() => {
        waiting.shift()?.();
        lateCount += 1;
      }, LIVE_DELAY.most + 900);
    };
    // A null goes through as it is, so that a handler can still be removed.
    onmessage?.set?.call(this, handle && handleLate);
  });
  onTestFinished(() => spy.mockRestore());
  return {
    getLateCount: () => lateCount,
    begin() {
      isBusy = true;
    },
    end() {
      isBusy = false;
      // `splice` empties the list first, so the timers still running can't deliver a message
      // twice.
      for (const handOver of waiting.splice(0)) handOver();
    },
  };
}

describe.each<Kind>([H264, STREAMED])('%s', (kind) => {
  test('passes over garbage between frames', async () => {
    const { viewer, demo } = await play(kind);
    await demo.disturbStreams('garbage');
    await viewer.nextFrames(10);
    expect(viewer.states).toEqual(['awaiting', 'ok']);
    // A single request means that the socket was kept, not opened anew.
    expect(await demo.requests(urls.video)).toHaveLength(1);
  });

  test('plays on after half a frame', async () => {
    const { viewer, demo } = await play(kind);
    await demo.disturbStreams('halfFrame');
    await viewer.nextFrames(15);
    // Compared as sets, since the player may or may not fall back to 'awaiting' for a moment, and
    // how often doesn't matter.
    expect(new Set(viewer.states)).toEqual(new Set(['awaiting', 'ok']));
  });

  test('is opened once more when it is cut in the middle of a frame', async () => {
    const { viewer, demo } = await play(kind);
    await demo.disturbStreams('cut');
    await expect.poll(() => viewer.states).toEqual(['awaiting', 'ok', 'awaiting', 'ok']);
    // The second request is the new socket.
    expect(await demo.requests(urls.video)).toHaveLength(2);
  });

  test('says so when the camera stops sending, and goes on when it sends again', async () => {
    const { viewer, demo } = await play(kind);
    await demo.pauseStreams();
    await viewer.reaches('awaiting');
    // The last picture must have stood for nearly three seconds before the player admits that it
    // waits.
    expect(Date.now() - (viewer.frame?.seenAt ?? 0)).toBeGreaterThan(2900);

    await demo.resumeStreams();
    await viewer.nextFrames(10);
    expect(viewer.states).toEqual(['awaiting', 'ok', 'awaiting', 'ok']);
    // The frames after the pause came through the same socket.
    expect(await demo.requests(urls.video)).toHaveLength(1);
  });

  test('passes no old picture for a live one while the page is too busy, and is soon back in the present', async () => {
    shortenPatience({ liveLate: 1000 });
    const work = delayMessages();
    const { viewer } = await play(kind);
    work.begin();
    // More than ten messages have been handed over late by now, so 'awaiting' means that their
    // frames were passed over, not that none came.
    await expect.poll(work.getLateCount).toBeGreaterThan(10);
    expect(viewer.state).toBe('awaiting');
    work.end();
    await viewer.reaches('ok');
    const delays = viewer.frames.map(({ time, seenAt }) => seenAt - time);
    // The spread is measured, so a constant difference between the two clocks cancels out. A frame
    // shown after the full delay would stretch it to about `LIVE_DELAY.most + 900`.
    expect(Math.max(...delays) - Math.min(...delays)).toBeLessThan(LIVE_DELAY.most + 900);
    await expect.poll(() => Date.now() - (viewer.frame?.time ?? 0)).toBeLessThan(700);
  });
});

describe('what has shown pictures and is silent for a while', () => {
  const SILENCE = 1500;

  // Brings a player to the point where H.264 has fallen silent and polled JPEG has taken over.
  // Pausing the streams leaves the polls unharmed; more than three of them and an 'ok' show that
  // the lesser candidate is playing.
  async function stall(firstPause: number, successor = 0) {
    const { demo, camera } = await startTestRoom();
    shortenPatience({ silence: SILENCE, successor });
    vi.spyOn(SET_ASIDE, 'firstPause', 'get').mockReturnValue(firstPause);
    onTestFinished(() => void vi.restoreAllMocks());
    const { viewer } = show([liveSource(H264, camera()), liveSource(POLLED, camera())]);
    await viewer.nextFrames();
    await demo.pauseStreams();
    // Both candidates ask under the same address, so the query has to tell them apart. What is not
    // H.264 counts as a poll.
    const getAttempts = async () =>
      (await demo.requests(urls.video)).filter(({ query }) => query.some(([, value]) => value === 'h264'));
    const countPolls = async () => (await demo.requests(urls.video)).length - (await getAttempts()).length;
    await expect.poll(countPolls).toBeGreaterThan(3);
    await viewer.reaches('ok');
    return { viewer, demo, getAttempts, countPolls };
  }

  // The state is 'ok' with either candidate, so the video element has to show which one is on the
  // screen.
  const isH264Seen = () => document.querySelector('video[data-shown]') !== null;

  // A first pause of 60 s is longer than these tests wait, so in the last two rows it must be the
  // event that brings the stream back.
  test.each([
    { when: 'after a pause', firstPause: 500, act: () => {} },
    {
      when: 'when the page is shown again',
      firstPause: 60_000,
      act() {
        setHidden(true);
        setHidden(false);
      },
    },
    {
      when: 'with a new network',
      firstPause: 60_000,
      act: () => window.dispatchEvent(new Event('online')),
    },
  ])('takes its place again $when', async ({ firstPause, act }) => {
    const { viewer, demo, countPolls } = await stall(firstPause);
    expect(isH264Seen()).toBe(false);
    await demo.resumeStreams();
    act();
    await expect.poll(isH264Seen).toBe(true);
    const polls = await countPolls();
    await viewer.nextFrames(10);
    // Ten more frames without a new poll: the lesser candidate has stopped, and doesn't run on
    // behind the picture.
    expect(await countPolls()).toBe(polls);
    expect(viewer.state).toBe('ok');
  });

  test('may take longer for its first picture while the lesser one plays, and no longer for the next', async () => {
    const { viewer, demo, getAttempts } = await stall(300, 20_000);
    await expect.poll(async () => (await getAttempts()).length).toBe(2);
    const begunAt = Date.now();
    // More than 3 s pass here, twice the silence that ends a stream which has played. As `seenAt`
    // has to move on, this also proves that the lesser picture keeps running.
    await expect.poll(() => (viewer.frame?.seenAt ?? 0) - begunAt).toBeGreaterThan(2 * SILENCE);
    await demo.resumeStreams();
    await expect.poll(isH264Seen).toBe(true);
    // Still the second attempt: it was left to wait, not broken off and begun again.
    expect(await getAttempts()).toHaveLength(2);

    await demo.pauseStreams();
    // Gone within 7.5 s, so the 20 s granted to a successor no longer apply once it has shown a
    // picture.
    await expect.poll(isH264Seen, { timeout: 5 * SILENCE }).toBe(false);
  });

  test('is tried more and more rarely, and the lesser picture stays', async () => {
    const { viewer, getAttempts } = await stall(300);
    const states = viewer.states.length;
    await expect.poll(async () => (await getAttempts()).length).toBe(5);
    // The first attempt is left out, as it played and didn't fail.
    const times = (await getAttempts()).slice(1).map(({ time }) => time);
    // Each attempt lasts for the silence before it is given up, so that is taken off. Attempts at
    // 0, 2100, 4800 and 8700 ms would give pauses of 600, 1200 and 2400 ms.
    const pauses = times.slice(1).map((time, index) => time - (times[index] ?? 0) - SILENCE);
    expect(pauses.at(-1)).toBe(Math.max(...pauses));
    expect(pauses.at(-1)).toBeGreaterThan(2 * 2 * 300);
    // The failing attempts in the background leave no trace in the states.
    expect(viewer.states).toHaveLength(states);
    expect(isH264Seen()).toBe(false);
  });
});

test('a live picture that is long on its way over a slow network takes the place of no present one', async () => {
  const [quick, slow] = [await startTestRoom(), await startTestRoom()];
  shortenPatience({ silence: 1500, successor: 20_000 });
  await slow.demo.setRoad({ speed: 6 });
  const present = liveSource(POLLED, { ...quick.camera(), width: 1920, height: 1080 });
  const next = liveSource(POLLED, { ...slow.camera(), width: 320, height: 180 });
  const { viewer, change } = show([present]);
  await viewer.nextFrames();
  // Cleared so that the entries for the slow address can be counted: the first is the test's own
  // request below, the second comes from the player.
  performance.clearResourceTimings();
  // The page learns from this that its network is slow.
  await expect(request(next.src, { timeout: 1500 }, (response) => response.blob())).rejects.toThrow();
  change([next, present]);
  const findSecond = () =>
    performance.getEntriesByType('resource').filter(({ name }) => name.startsWith(next.src))[1];
  await expect.poll(findSecond).toBeDefined();
  // The request is over within 3 s, although a successor may take 20 s here.
  expect(findSecond()?.duration).toBeLessThan(3000);
});

describe('where WebSockets may open and stay silent', () => {
  async function begin() {
    const { demo, camera } = await startTestRoom();
    shortenPatience({ silence: 3000 }); // the very first picture takes a while on a busy machine
    const viewers: Viewer[] = [];
    /** Shows a camera, and gives how many of its sockets were tried before its first picture. */
    const countSockets = async (id: number) => {
      // Earlier requests would spoil the count.
      await demo.forgetRequests();
      const { viewer } = show([H264, STREAMED, POLLED].map((kind) => liveSource(kind as Kind, camera(id))));
      viewers.push(viewer);
      await viewer.nextFrames(1);
      const asked = await demo.requests(urls.video);
      // The players of earlier cameras are still polling, so the requests are told apart by
      // camera.
      const own = asked.filter(({ query }) => new Map(query).get('camera') === `${id}`);
      return own.filter(({ headers }) => headers.upgrade).length;
    };
    return { demo, viewers, countSockets };
  }

  test('one camera tries a single one, and the next ones begin with what works, until the network changes', async () => {
    const { demo, viewers, countSockets } = await begin();
    await demo.pauseStreams();
    // H.264 over a socket stays silent, and the player goes on to polling without trying the
    // second socket.
    expect(await countSockets(1)).toBe(1);
    // What the first camera found out serves the second, which opens no socket at all.
    expect(await countSockets(2)).toBe(0);
    window.dispatchEvent(new Event('online'));
    await Promise.all(viewers.map((viewer) => viewer.nextFrames())); // they say nothing of the new network
    // The event has wiped out that knowledge, so one socket is tried again.
    expect(await countSockets(3)).toBe(1);
  });

  test('a silent camera stands for no other one where a socket has brought a frame', async () => {
    const { demo, countSockets } = await begin();
    expect(await countSockets(1)).toBe(1);
    await demo.pauseStreams();
    // The first camera has proved that sockets work here. Silence then speaks against the camera
    // alone, and both kinds of socket get their try.
    expect(await countSockets(2)).toBe(2);
    expect(await countSockets(3)).toBe(2);
  });
});

test('a stream that breaks behind every picture leaves its place to another one', async () => {
  const { demo, camera } = await startTestRoom();
  const { viewer } = show([liveSource(STREAMED, camera()), liveSource(POLLED, camera())]);
  const isPolled = async () =>
    (await demo.requests(urls.video)).some(({ headers }) => headers.upgrade === undefined);
  // Each round lets one picture through and then cuts the stream, so every connection looks like a
  // success at first. The loop ends with the first request that is no upgrade.
  while (!(await isPolled())) {
    await viewer.nextFrames(1);
    await demo.disturbStreams('cut');
  }
  await viewer.nextFrames(10);
  expect(await demo.openStreams()).toBe(0);
});

test('a camera that stays silent for ten seconds has failed', async () => {
  const { viewer, demo } = await play(STREAMED);
  await demo.pauseStreams();
  await viewer.reaches('sourcesExhausted');
  // Patience is not shortened here, so the real ten seconds count, less a little for inexact
  // timers.
  expect(Date.now() - (viewer.frame?.seenAt ?? 0)).toBeGreaterThan(9900);
  await demo.resumeStreams();
  await viewer.nextFrames();
  expect(viewer.states).toEqual(['awaiting', 'ok', 'awaiting', 'timeout', 'sourcesExhausted', 'ok']);
});

test.each<Kind>([H264, POLLED])(
  '%s whose session ends plays again with the list of the next one',
  async (kind) => {
    const { viewer, demo, session, camera, logIn, change } = await play(kind);
    await demo.endSession(session);
    await viewer.reaches('sourcesExhausted');
    // The new list differs by its session, and that alone has to get the player going again.
    change([liveSource(kind, { ...camera(), session: await logIn() })]);
    await viewer.nextFrames();
    expect(viewer.states).toEqual([
      'awaiting',
      'ok',
      'awaiting',
      'retrievalError',
      'sourcesExhausted',
      'awaiting',
      'ok',
    ]);
  },
);

test('attempts grow rarer while they fail, and the next comes at once when the network is back', async () => {
  const { viewer, demo } = await play(POLLED);
  await demo.answer(urls.video, { status: 500 });
  await viewer.reaches('sourcesExhausted');
  await demo.forgetRequests();
  await expect.poll(async () => (await demo.requests(urls.video)).length).toBeGreaterThanOrEqual(3);
  const getTimes = async () => (await demo.requests(urls.video)).map(({ time }) => time);
  const [first = 0, second = 0, third = 0] = await getTimes();
  // The pauses double, from about 2 s to about 4 s, with 100 ms of tolerance each.
  expect([second - first > 1900, third - second > 3900]).toEqual([true, true]);

  await demo.release(urls.video);
  // `dispatchEvent` gives true unless the event is cancelled, so what is polled is the state, and
  // each look sends the event once more.
  await expect.poll(() => window.dispatchEvent(new Event('online')) && viewer.state).toBe('ok');
  // The fourth request is the first after the three above. Were there none, Infinity would make
  // the test fail.
  const [next = Infinity] = (await getTimes()).slice(3);
  expect(next - third).toBeLessThan(7900); // the pause would have been 8 s by now
});

test('a player comes back by itself after the network was gone', async () => {
  const { viewer, demo } = await play(H264);
  await demo.setOffline(true);
  await viewer.reaches('sourcesExhausted');
  await demo.setOffline(false);
  await viewer.nextFrames();
  expect(viewer.states).toEqual(['awaiting', 'ok', 'awaiting', 'retrievalError', 'sourcesExhausted', 'ok']);
});

test('nothing is tried at speed 0, and everything at once afterwards', async () => {
  const { demo, camera } = await startTestRoom();
  // Begins to watch before the player is rendered, so that what the player opens is counted.
  const leftOpen = watchResources();
  const sources = [liveSource(STREAMED, camera())];
  await demo.answer(urls.video, { status: 403 });
  const { viewer, change } = show(sources);
  await viewer.reaches('sourcesExhausted');
  change(sources, 0);
  // At speed 0 the player lets go of everything, pending attempts included.
  await expect.poll(leftOpen).toEqual([]);
  await demo.release(urls.video);
  change(sources, 1);
  await viewer.nextFrames();
  expect(viewer.states).toEqual(['awaiting', 'retrievalError', 'sourcesExhausted', 'ok']);
});

test.each<Kind>([H264, STREAMED])(
  'the %s picture of another camera is not left standing under a failure',
  async (kind) => {
    const { viewer, camera, change } = await play(kind);
    // Makes sure that there was a picture to remove; otherwise the last check would prove nothing.
    expect(viewer.hasPicture).toBe(true);
    change([liveSource(kind, camera(99))]);
    await viewer.reaches('sourcesExhausted');
    expect(viewer.hasPicture).toBe(false);
  },
);
