/*
 * Runs a Panel against a demo service whose broker, cameras and connection can be steered, and
 * checks which video topics are subscribed to and whether frames keep coming. Each test calls
 * openPanel, which connects, announces the systems and creates panel 0. The test then publishes on
 * the bus and polls until the broker's list, the frame count or the canvas is as expected. A topic
 * consists of its kind, the camera's id and a session id, so one string shows codec, camera and
 * session together.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import type { DemoOptions } from '../../../../../demo/steering';
import { answerOf, resultsOf } from '../../../../../test/browser/answerOf';
import { startChannel } from '../../../../../test/browser/channel';
import type { Server } from '../../../api-v2/Server';
import { getSearch } from '../../../api-v2/search/getSearch';
import type { Camera } from '../../../api-v2/video/Camera';
import type { Search } from '../../../api-v2/video/Search';
import { publish, subscribe } from '../../core/bus';
import { mode } from '../../core/types';
import { state } from '../../state/state';
import { createSystem } from '../../systems/createSystem';
import { StateManager } from '../../systems/StateManager';
import { Panel } from '../Panel';
import { addPanelNode } from '../testing/addPanelNode';

// Made once, as the module loads, so it is there before any openPanel publishes. The tests share
// it.
new StateManager();

/** A panel of the shape of a tower, in a page whose host has connected the socket of a depot. */
async function openPanel(options: DemoOptions = {}) {
  const { demo, service, server, connect } = await startChannel(options);
  await connect();
  await answerOf((callback) => service.getResourceKey(callback));
  const [cameras] = await resultsOf<[Camera[], Server]>((callback) => server.getCameras(callback));
  const systems = [createSystem(server)];
  publish('serverListRetrieved', systems, systems);
  // `state` outlives a test. Emptying the array in place keeps it the same object for whoever
  // holds it, and the next test starts without these systems.
  onTestFinished(() => {
    state.serversInfo.length = 0;
  });
  const { node, signal } = addPanelNode();
  publish('setStateControllerService', service);
  publish('modeChange', mode.live);
  // With this on, a camera that can be decoded gets an H.264 topic here. The test of held-back
  // JPEG turns it off again after openPanel.
  state.localStorageInfo.settings.videoPanel.useSoftwareDecoding = true;
  new Panel({ node, index: 0, streamId: 'tower', signal });
  publish('showPanel', 0, 801, 601, 0, 0);
  let frames = 0;
  subscribe('frameLoaded', () => frames++, signal);
  // Asks the broker, not the page, what is subscribed to. Sockets that have closed don't count, so
  // the list is also empty while the page is offline.
  const topics = async () =>
    (await demo.brokerSockets())
      .filter(({ closedAt }) => closedAt === undefined)
      .flatMap(({ subscriptions }) => subscriptions.map(({ topic }) => topic))
      .filter((topic) => topic.startsWith('video'));
  const find = (name: string) => {
    const camera = cameras.find((listed) => listed.name === name);
    if (!camera) throw new Error(`There is no ${name}.`);
    return camera;
  };
  return { demo, server, node, topics, find, countFrames: () => frames };
}

/** Whether the picture reaches the upper edge of its panel. */
function isStretched(node: HTMLElement): boolean {
  const canvas = node.querySelector('canvas');
  // Samples one pixel in the middle column, five rows below the top. A picture that leaves a bar
  // there gives 0 + 0 + 0, and so does a missing canvas, so both count as not stretched.
  const [red = 0, green = 0, blue = 0] =
    canvas?.getContext('2d')?.getImageData(canvas.width / 2, 5, 1, 1).data ?? [];
  return red + green + blue > 0;
}

test.each([
  { decoder: "the browser's codecs", takeAway: [] },
  { decoder: 'a video element', takeAway: ['VideoDecoder'] },
])('H.264 is decoded by $decoder, and fills the panel', async ({ takeAway }) => {
  // Has to happen before openPanel, so that the panel finds no decoder from the start. The empty
  // list of the first row leaves the browser as it is.
  for (const name of takeAway) vi.stubGlobal(name, undefined);
  onTestFinished(() => void vi.unstubAllGlobals());
  const { node, topics, find, countFrames } = await openPanel();
  const camera = find('Front Door');
  publish('attachItemPanel', 0, camera);
  await expect.poll(countFrames).toBeGreaterThan(3);
  expect(isStretched(node)).toBe(true);
  expect(await topics()).toEqual([`videoH264.${camera.id}.${camera.server.sessionId}`]);

  // Detaching has to give back both the subscription and the video element. The last check also
  // passes where there was no such element.
  publish('detachItemPanel', 0);
  await expect.poll(topics).toEqual([]);
  await expect.poll(() => node.querySelector('video')).toBeNull();
});

test.each([
  { fault: 'a profile that nobody decodes here', name: 'Loading Dock', options: {} },
  { fault: 'pictures that are none', name: 'Front Door', options: { breaksH264: true } },
])('JPEG takes over from H.264 with $fault', async ({ name, options }) => {
  const { node, topics, find, countFrames } = await openPanel(options);
  const camera = find(name);
  publish('attachItemPanel', 0, camera);
  await expect.poll(countFrames).toBeGreaterThan(3);
  // H.264 fills the panel and JPEG doesn't, so this confirms from the pixels what the topic says
  // next.
  expect(isStretched(node)).toBe(false);
  expect(await topics()).toEqual([`videoJPEG.${camera.id}.${camera.server.sessionId}`]);
  // The failure is noted on the camera object itself, not in the panel.
  expect(camera.nativeDecodingFailed).toBe(true);
});

test('JPEG takes over from H.264 when the decoder fails after its first pictures, and goes on failing', async () => {
  const { topics, find, countFrames } = await openPanel();
  const camera = find('Front Door');
  publish('attachItemPanel', 0, camera);
  await expect.poll(countFrames).toBeGreaterThan(3);
  // Configuring an unknown codec makes a real decoder fail. As the prototype is patched, decoders
  // created later fail as well. It is a `function` because an arrow would not get the decoder as
  // `this`.
  const decode = vi.spyOn(VideoDecoder.prototype, 'decode').mockImplementation(function (this: VideoDecoder) {
    this.configure({ codec: 'none' });
  });
  onTestFinished(() => decode.mockRestore());
  await expect.poll(topics).toEqual([`videoJPEG.${camera.id}.${camera.server.sessionId}`]);
  // Counted once JPEG is the only topic left, so that pictures from before the change prove
  // nothing.
  const before = countFrames();
  await expect.poll(countFrames).toBeGreaterThan(before);
});

test('a camera without a frame rate whose H.264 comes late keeps it', async () => {
  const { demo, topics, find, countFrames } = await openPanel();
  // Fakes intervals alone: timeouts go on in real time, and so do intervals that openPanel has
  // already started.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  await demo.setBroker({ holdsConfirmations: true });
  const camera = Object.assign(find('Front Door'), { frameRate: 0 });
  publish('attachItemPanel', 0, camera);
  await expect.poll(topics).toHaveLength(1);
  // Six seconds pass for the faked intervals while the confirmation is still held back. That alone
  // must not make the panel give up H.264.
  vi.advanceTimersByTime(6000);
  await demo.setBroker({ holdsConfirmations: false });
  await expect.poll(countFrames).toBeGreaterThan(3);
  expect(await topics()).toEqual([`videoH264.${camera.id}.${camera.server.sessionId}`]);
});

test('a subscription that is confirmed when nobody wants it any more is released', async () => {
  const { demo, topics, find } = await openPanel();
  await demo.setBroker({ holdsConfirmations: true });
  publish('attachItemPanel', 0, find('Loading Dock'));
  // The broker lists the topic although its confirmation is held. Without this wait, the detach
  // could come before there is anything to release.
  await expect.poll(topics).toHaveLength(1);
  // Nothing is confirmed yet, so there is no subscription to end at this moment. The release has
  // to follow when the confirmation arrives, as in subscribeVideo, which looks at its signal after
  // the await.
  publish('detachItemPanel', 0);
  await demo.setBroker({ holdsConfirmations: false });
  await expect.poll(topics).toEqual([]);
});

test('a picture that gets old is dimmed until the next one comes', async () => {
  const { demo, server, node, find, countFrames } = await openPanel();
  const camera = find('Front Door');
  // Gives undefined without a canvas, so a missing one passes neither for dimmed nor for clear.
  const isDimmed = () => node.querySelector('canvas')?.classList.contains('late');
  publish('attachItemPanel', 0, camera);
  await expect.poll(countFrames).toBeGreaterThan(0);
  for (const loss of [true, false]) {
    await demo.setCameraStatus(server.id, camera.id, { motion: false, loss });
    await expect.poll(isDimmed).toBe(loss);
  }
});

test('JPEG that the network holds back passes for no present picture', async () => {
  const { server, node, find, countFrames } = await openPanel();
  state.localStorageInfo.settings.videoPanel.useSoftwareDecoding = false;
  const { websocket } = server.service;
  // Keeps the original before the spy replaces it. Calling `websocket.subscribe` inside the mock
  // would call the mock again.
  const subscribeAtOnce = websocket.subscribe.bind(websocket);
  // Read anew for each frame, so a change also affects a subscription that already exists. At
  // 2500, frames still come one after the other, but each is two and a half seconds old, so their
  // steady arrival must not hide their age.
  let lag = 0;
  vi.spyOn(websocket, 'subscribe').mockImplementation((topic, owner, hear, ...rest) =>
    subscribeAtOnce(topic, owner, (...frame) => void setTimeout(() => hear(...frame), lag), ...rest),
  );
  const isDimmed = () => node.querySelector('canvas')?.classList.contains('late');
  publish('attachItemPanel', 0, find('Front Door'));
  await expect.poll(countFrames).toBeGreaterThan(3);
  for (const [held, isLate] of [
    [2500, true],
    [0, false],
  ] as const) {
    lag = held;
    await expect.poll(isDimmed).toBe(isLate);
  }
});

test('a camera that leaves its panel while the socket is cut is not sent again', async () => {
  const { demo, topics, find, countFrames } = await openPanel();
  const [door, dock] = [find('Front Door'), find('Loading Dock')];
  publish('attachItemPanel', 0, door);
  await expect.poll(countFrames).toBeGreaterThan(0);
  await demo.setOffline(true);
  await expect.poll(topics).toEqual([]);
  publish('attachItemPanel', 0, dock);
  await demo.setOffline(false);
  // The list must have this one entry, so a door that was sent again would fail it. The kind is
  // left open, since this camera begins with H.264 and changes to JPEG.
  await expect.poll(topics).toEqual([expect.stringContaining(`.${dock.id}.`)]);
});

test('after another log-in, the panel plays on with the new session, and with one subscription', async () => {
  const { server, topics, find, countFrames } = await openPanel({ recorders: ['testRoom'] });
  const camera = find('Camera 1');
  publish('attachItemPanel', 0, camera);
  await expect.poll(countFrames).toBeGreaterThan(0);
  await answerOf((callback) => server.login(callback, 'listener', 'hush'));
  publish('serverLoaded', server.id, true);
  const before = countFrames();
  // The session id is read after the second log-in, and `$` ties it to the end of the topic. One
  // entry means that the old session's subscription is gone.
  await expect.poll(topics).toEqual([expect.stringMatching(`\\.${camera.id}\\.${server.sessionId}$`)]);
  await expect.poll(countFrames).toBeGreaterThan(before);
});

test('in a search, the panel plays what the search plays, and live video afterwards', async () => {
  const { server, topics, find, countFrames } = await openPanel();
  const camera = find('Front Door');
  publish('attachItemPanel', 0, camera);
  await expect.poll(countFrames).toBeGreaterThan(0);
  const [search] = await resultsOf<[Search]>((callback) =>
    getSearch(callback, [camera], new Date(Date.now() - 600_000), new Date()),
  );
  publish('modeChange', mode.search);
  publish('attachItemPanel', 0, camera);
  // In search mode, the attached camera has nothing to play until a search is announced, so the
  // live topic goes and none replaces it.
  await expect.poll(topics).toEqual([]);
  publish('searchCreated', search);
  const before = countFrames();
  // The last part is now the id of the search, where live video has the session of the server.
  await expect.poll(topics).toEqual([`videoJPEG.${camera.id}.${search.searchId}`]);
  await expect.poll(countFrames).toBeGreaterThan(before);

  publish('modeChange', mode.live);
  publish('attachItemPanel', 0, camera);
  await expect.poll(topics).toEqual([`videoH264.${camera.id}.${server.sessionId}`]);
  publish('searchDestroyed');
});
