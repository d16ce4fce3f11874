/*
 * Runs real panels in a browser against a demo recorder and judges them by what a user or the web
 * service would notice. The tests steer a panel with messages on the bus, and read the camera's
 * number out of the canvas, the texts out of the node and the requests out of a watched fetch. To
 * bring about silence, refusals or empty answers they hold, answer or release the video address of
 * the demo. Each test starts with openPanel, which also registers the clean-up. Checks made right
 * after a message, without polling, demand that the panel reacts at once.
 */
import { PATIENCE, SIZE_REST } from '@brinmoor/renderer/parts';
import { expect, onTestFinished, test, vi } from 'vitest';
import { readFrameOwner } from '../../../../../demo/frameOwners';
import { resultsOf } from '../../../../../test/browser/answerOf';
import { setHidden } from '../../../../../test/browser/setHidden';
import { urls } from '../../../api-v2/head/urls';
import { getSearch } from '../../../api-v2/search/getSearch';
import { StatusCameraItem } from '../../../api-v2/server/statusRecords';
import { ServiceJpegForwardingSettings } from '../../../api-v2/service/ServiceJpegForwardingSettings';
import type { Search } from '../../../api-v2/video/Search';
import { countSubscriptions, publish, subscribe } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import { mode, playState } from '../../core/types';
import { noteVideo } from '../../items/hasVideo';
import { loadSystem } from '../../systems/loadSystem';
import { StateManager } from '../../systems/StateManager';
import { startDemoSystems } from '../../systems/testing/startDemoSystems';
import { Panel } from '../Panel';
import { addPanelNode } from '../testing/addPanelNode';
import { recordedTenMinutes } from '../testing/recordedTenMinutes';

new StateManager();
// The answer has to come within the call that asks, because the reader of the selectors stops
// listening straight afterwards. Frames are thus asked for at the full size of the panel, with
// quality 7.
subscribe('getRangeSelectorValue', (name) => publish('rangeSelectorValue', name, name === 'size' ? 100 : 7));
// The panel manager's part.
subscribe('changePlayState', (changed) => publish('playStateChange', changed));

/** A live panel that is as large as the frames of the sixteen cameras, each of which tells whose it is. */
async function openPanel(index: PanelIndex = 0) {
  const { demo, first } = await startDemoSystems({ recorders: ['testRoom'] });
  await demo.setNaturalEvents(false);
  await loadSystem(first);
  const node = document.createElement('div');
  document.body.append(node);
  // Counted before anything of this test subscribes. Once the signal has aborted, the number must
  // be the same again, so a panel that leaves a single subscription behind fails its test.
  const before = countSubscriptions();
  const life = new AbortController();
  onTestFinished(() => {
    life.abort();
    expect(countSubscriptions()).toBe(before);
    node.remove();
    // The bus and the state manager outlive a test, so search, play state and mode are put back
    // for the next one. This comes after the count, which is to see the work of the signal alone.
    publish('searchDestroyed');
    publish('playStateChange', playState.play);
    publish('modeChange', mode.configuration);
  });
  publish('modeChange', mode.live);
  new Panel({ node, index, streamId: 'one', signal: life.signal });
  // The height goes before the width, here and wherever a test changes the size.
  publish('showPanel', index, 361, 641, 0, 0);
  let frames = 0;
  // Counts the frames of whatever panel reports one. With two panels open, the number is that of
  // both together.
  subscribe('frameLoaded', () => frames++, life.signal);

  const canvas = node.querySelector('canvas') as HTMLCanvasElement;
  // Cameras are numbered from 1, as in the pictures; a number that isn't there attaches -1.
  const attach = (camera: number) => publish('attachItemPanel', index, first.cameras[camera - 1] ?? -1);
  /** The number of the camera that is seen; 0 while there is none. */
  const seen = () => {
    // The number comes from the pixels themselves, so a picture left over from another camera is
    // noticed even when all texts are right.
    const { width, height } = canvas;
    const pixels = canvas.getContext('2d')?.getImageData(0, 0, width, height);
    return pixels ? readFrameOwner(pixels).camera : 0;
  };
  // Gets a search of ten recorded minutes, but tells no panel of it: that takes a "searchCreated"
  // message from the test. Numbers without a camera are left out.
  const search = async (...cameras: number[]) => {
    const inputs = cameras.flatMap((number) => first.cameras[number - 1] ?? []);
    const { start, end } = recordedTenMinutes();
    const [found] = await resultsOf<[Search]>((callback) => getSearch(callback, inputs, start, end));
    return found;
  };
  // The spy has no behaviour of its own, so requests still go out; it just keeps their addresses.
  const sending = vi.spyOn(window, 'fetch');
  onTestFinished(() => sending.mockRestore());
  /**
   * How many frames the page has asked for, live or of a search. The web service may hear late of one that was given up, and
   * one that waits for its turn gets it meanwhile.
   */
  const countRequestsNow = (searchId?: string) => {
    const addresses = sending.mock.calls.map(([address]) => String(address));
    const frames = addresses.filter((address) => address.includes(urls.video));
    // An address without a search_id gives undefined, which equals a missing argument. Without an
    // argument, then, live frames alone are counted, and with one those of that search alone.
    return frames.filter((address) => address.match(/search_id=([^;]*)/)?.[1] === searchId).length;
  };
  const countRequests = async (searchId?: string) => {
    // Waits for one animation frame, so that a request which goes out shortly after a message is
    // counted too.
    await new Promise(requestAnimationFrame);
    return countRequestsNow(searchId);
  };
  /** How many live frames had been asked for when the panel told something in place of the camera's own text. */
  const requestsWhenTold: number[] = [];
  // Counts within the message, without the wait of countRequests, during which further requests
  // could go out.
  subscribe('setTextOsd', () => requestsWhenTold.push(countRequestsNow()), life.signal);
  return {
    demo,
    first,
    node,
    attach,
    seen,
    search,
    countRequests,
    requestsWhenTold,
    // A function, because the number itself would stay at the 0 it has when openPanel returns.
    countFrames: () => frames,
  };
}

test('a panel shows the camera that it was given last, also while it changes its size', async () => {
  const { attach, seen, countFrames, node } = await openPanel();
  attach(3);
  await expect.poll(seen).toBe(3);
  attach(5);
  // The old picture has to go together with its camera, not when the first frame of the new one
  // arrives: until then it would pass for camera 5.
  expect(seen()).toBe(0);
  await expect.poll(seen).toBe(5);

  const frames = countFrames();
  publish('showPanel', 0, 721, 1281, 0, 0);
  // A new size, unlike a new camera, must not empty the canvas, although setting the size of a
  // canvas clears it.
  expect(seen()).toBe(5);
  await expect.poll(countFrames).toBeGreaterThan(frames + 3);
  publish('detachItemPanel', 0);
  expect(seen()).toBe(0);
  expect(node.classList).not.toContain('hasVideo');
});

test('a picture that gets old says so, and the next one is live again', async () => {
  const { demo, attach, node, countFrames } = await openPanel();
  attach(1);
  await expect.poll(countFrames).toBeGreaterThan(2);
  // From here on requests stay without an answer, which is silence and not a failure: the panel
  // marks its picture as late and keeps it.
  await demo.hold(urls.video);
  await expect.poll(() => node.textContent).toContain('acquiring video...');
  expect(node.querySelector('canvas.late')).not.toBeNull();
  // The other panels need its turn.
  const findGivenUp = async () => (await demo.requests(urls.video)).find(({ isGivenUp }) => isGivenUp);
  await expect.poll(findGivenUp).toBeDefined();
  // If no request was given up, the end is NaN, and as no comparison with NaN holds, the check
  // below fails instead of passing by chance.
  const { time = 0, endedAt = Number.NaN } = (await findGivenUp()) ?? {};
  expect(endedAt - time).toBeLessThan(PATIENCE.silence);
  await demo.release(urls.video);
  await expect.poll(() => node.querySelector('canvas.late')).toBeNull();
  expect(node.textContent).not.toContain('acquiring video...');
});

test('a search whose frames fail to come says so, also at the frame of a pause', async () => {
  const { demo, attach, search, node, countFrames } = await openPanel();
  const isOld = () => node.querySelector('canvas.late') !== null;
  publish('modeChange', mode.search);
  attach(4);
  publish('searchCreated', await search(4));
  await expect.poll(countFrames).toBeGreaterThan(2);
  // A paused panel doesn't go on to further frames, so the one at which the search stands is asked
  // for explicitly.
  const pause = () => {
    publish('playStateChange', playState.pause);
    publish('loadFramePanel', 0);
  };
  // The first round does nothing and meets a search that plays; the second one pauses it. The
  // address is held before each act, so that the frame of the pause is caught as well.
  for (const act of [() => {}, pause]) {
    await demo.hold(urls.video);
    act();
    await expect.poll(isOld).toBe(true);
    expect(node.textContent).toContain('acquiring video...');
    await demo.release(urls.video);
    await expect.poll(isOld).toBe(false);
  }
});

// Three ways to fail: by the status, by a content type that is no picture, and by a body that
// calls itself a JPEG but can't be decoded. The panel must treat them alike.
test.each([
  { kind: 'refused frames', answer: { status: 500 } },
  {
    kind: 'the log-in page of another network',
    answer: { headers: { 'Content-Type': 'text/html' }, body: '<b>' },
  },
  { kind: 'frames that are cut off', answer: { headers: { 'Content-Type': 'image/jpeg' }, body: 'JFIF' } },
])('after $kind the panel tells of it, and comes back by itself', async ({ answer }) => {
  const { demo, attach, node, countFrames, requestsWhenTold } = await openPanel();
  // Set before the camera is attached, so that no good frame slips through and the count of 0
  // below holds.
  await demo.answer(urls.video, answer);
  attach(1);
  await expect.poll(() => node.querySelector('.panelMsg')?.textContent).toBe('Connection Error');
  expect(countFrames()).toBe(0);
  // Single failures are borne in silence: the text comes with the sixteenth live request, or the
  // seventeenth if that is already out.
  expect([16, 17]).toContain(requestsWhenTold.at(-1)); // the next one may go out while the last is decoded
  await demo.release(urls.video);
  await expect.poll(countFrames).toBeGreaterThan(2);
  expect(node.querySelector('.panelMsg')).toBeNull();
});

test('where nothing is recorded the panel says so, and goes on asking', async () => {
  const { demo, attach, node, countFrames, countRequests } = await openPanel();
  await demo.answer(urls.video, { status: 204 });
  attach(1);
  // An empty answer is no failure. More than 20 requests are past the 16 or 17 after which
  // failures are told, so a missing error text really means something here.
  await expect.poll(countRequests).toBeGreaterThan(20);
  expect(node.querySelector('.noVideoOsd')?.textContent).toBe('No Video');
  expect(node.querySelector('.panelMsg')).toBeNull();
  await demo.release(urls.video);
  await expect.poll(countFrames).toBeGreaterThan(0);
  expect(node.querySelector('.noVideoOsd')).toBeNull();
});

/** As when the user goes to another tab, or comes back. */
function hideTab(isHidden: boolean) {
  // The changed property alone tells nobody, hence the event after it.
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden);
  document.dispatchEvent(new Event('visibilitychange'));
}

test.each([
  {
    place: 'behind the configuration',
    leave: () => publish('modeChange', mode.configuration),
    comeBack: () => publish('modeChange', mode.live),
  },
  { place: 'in a hidden tab', leave: () => hideTab(true), comeBack: () => hideTab(false) },
])('$place a panel asks for nothing, and then plays on', async ({ leave, comeBack }) => {
  // Gives the document its own "hidden" back. Otherwise a test that stops between leaving and
  // coming back would hide the page from those after it.
  onTestFinished(() => void vi.restoreAllMocks());
  const { attach, seen, countFrames, countRequests } = await openPanel();
  attach(6);
  await expect.poll(seen).toBe(6);
  leave();
  expect(seen()).toBe(0);
  const frames = countFrames();
  const requests = await countRequests();
  // The camera changes while nobody looks. That must cause no request, and on the way back the
  // panel has to begin with camera 7 and not with the one it left.
  attach(7);
  expect(await countRequests()).toBe(requests);
  comeBack();
  await expect.poll(seen).toBe(7);
  expect(countFrames()).toBeGreaterThan(frames);
});

test('behind a zoomed panel nothing is asked for, and the last picture stays for the way back', async () => {
  const { attach, seen, countFrames, countRequests } = await openPanel();
  attach(6);
  await expect.poll(seen).toBe(6);
  // Unlike a change of mode or a hidden tab, this keeps the picture on the canvas, while the
  // requests stop.
  publish('hidePanel', 0);
  const requests = await countRequests();
  // Nothing reports that a request was not made, so half a second has to do.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(await countRequests()).toBeLessThanOrEqual(requests + 1); // one may have been on its way
  expect(seen()).toBe(6);
  const frames = countFrames();
  publish('showPanel', 0, 361, 641, 0, 0);
  await expect.poll(countFrames).toBeGreaterThan(frames + 2);
});

test('the preview of a configuration page plays there, also what had no video when the cameras were listed', async () => {
  const { first, attach, seen } = await openPanel('preview');
  // In this mode an ordinary panel asks for nothing, but the preview belongs to the page that is
  // open.
  publish('modeChange', mode.configuration);
  // The flag is cleared before the camera is attached, and must not keep the preview from trying.
  for (const camera of first.cameras) camera.video = false;
  attach(6);
  await expect.poll(seen).toBe(6);
});

test('a camera without video is left alone until it has some again', async () => {
  const { first, attach, countFrames, countRequests, seen, node } = await openPanel();
  const [, camera] = first.cameras;
  const report = (loss: boolean) => {
    // The camera is marked before the message goes out, so that whoever hears of the status finds
    // camera and message in agreement.
    if (camera) noteVideo(camera, !loss);
    publish('panelItemStatusUpdate', new StatusCameraItem(camera, false, loss), 0);
  };
  attach(2);
  await expect.poll(countFrames).toBeGreaterThan(2);
  report(true);
  expect(seen()).toBe(0);
  expect(node.querySelector<HTMLElement>('.frameBorder')?.style.borderColor).toBe('var(--frame-loss)');
  expect(node.ariaLabel).toBe('Panel 1, Camera 2, Video Loss');
  const requests = await countRequests();
  const frames = countFrames();
  // A new size and a new start of playing are occasions to ask for a frame. Neither may do so
  // while the video is lost.
  publish('showPanel', 0, 301, 401, 0, 0);
  publish('playStateChange', playState.play);
  expect(await countRequests()).toBe(requests);

  report(false);
  await expect.poll(countFrames).toBeGreaterThan(frames);
  expect(node.querySelector('.frameBorder')).toBeNull();
});

test('what a panel has said of a silent camera is gone when that was deleted and comes back', async () => {
  const { demo, first, attach, countFrames, node } = await openPanel();
  const { server, cameras } = first;
  const list = (listed: typeof cameras) => {
    first.cameras = listed;
    publish('serverCamerasUpdated', server, listed);
  };
  attach(2);
  await expect.poll(countFrames).toBeGreaterThan(0);
  await demo.answer(urls.video, { status: 500 });
  await expect.poll(() => node.textContent).toContain('Connection Error');
  list([]);
  expect(node.textContent).toContain('Not available on');
  // The frames are good again before the camera is back, so an error text after that could only be
  // the old one.
  await demo.release(urls.video);
  const frames = countFrames();
  list(cameras);
  await expect.poll(countFrames).toBeGreaterThan(frames);
  expect(node.textContent).not.toContain('Connection Error');
});

test('a camera plays whenever its system lists a format that can be shown, and else the panel says why not', async () => {
  const { first, attach, seen, countRequests, node } = await openPanel();
  const list = (formats: readonly string[]) => {
    for (const camera of first.cameras) camera.formats = formats;
    publish('serverCamerasUpdated', first.server, first.cameras);
  };
  // Kept from the first camera before the lists are emptied, to be given back to all of them
  // below.
  const { formats = [] } = first.cameras[0] ?? {};
  list([]);
  attach(1);
  expect(node.textContent).toContain('Unsupported Format');
  list(formats);
  await expect.poll(seen).toBe(1);
  expect(node.textContent).not.toContain('Unsupported Format');

  // The same loss while the camera plays: the picture has to go at once, and a new size must not
  // start the requests again.
  list([]);
  expect(seen()).toBe(0);
  await expect.poll(() => node.textContent).toContain('Unsupported Format');
  const requests = await countRequests();
  publish('showPanel', 0, 301, 401, 0, 0);
  expect(await countRequests()).toBe(requests);
});

test('in search mode only frames of the search are shown, and a pause loads no more than one', async () => {
  const { attach, search, seen, countFrames, countRequests, node } = await openPanel();
  publish('modeChange', mode.search);
  attach(4);
  const found = await search(4);
  // In search mode without a search there is nothing to show, and live frames must not fill the
  // gap.
  expect(await countRequests()).toBe(0);
  publish('searchCreated', found);
  await expect.poll(countFrames).toBeGreaterThan(2);
  expect(await countRequests()).toBe(0);

  // A swap makes the item anew.
  publish('playStateChange', playState.pause);
  publish('detachItemPanel', 0);
  // Both counts are taken while the panel is empty and paused, so everything after them is due to
  // the steps below.
  const frames = countFrames();
  const requests = await countRequests(found.searchId);
  attach(4);
  await expect.poll(seen).toBe(4);
  publish('showPanel', 0, 721, 1281, 0, 0);
  expect(seen()).toBe(4);
  // One frame for the item that was made anew, and none yet for the larger panel. The counts are
  // read soon after the change of size; a later test waits for twice SIZE_REST before it looks for
  // a finer frame.
  expect(countFrames()).toBe(frames + 1);
  expect(await countRequests(found.searchId)).toBe(requests + 1);
  publish('displayNoVideo', 0);
  publish('showPanel', 0, 361, 641, 0, 0);
  expect(node.textContent).toContain('No Video');
  publish('loadFramePanel', 0);
  publish('playStateChange', playState.pause); // a second one takes nothing back
  await expect.poll(countFrames).toBe(frames + 2);
  expect(node.textContent).not.toContain('No Video');
  // Two in all: one for attaching the camera again and one for loadFramePanel. Neither the sizes
  // nor the second pause has added any.
  expect(await countRequests(found.searchId)).toBe(requests + 2);

  publish('modeChange', mode.live);
  expect(seen()).toBe(0);
  // Two frames of the search have come since the count, so more than three means at least two live
  // ones.
  await expect.poll(countFrames).toBeGreaterThan(frames + 3);
  expect(await countRequests()).toBeGreaterThan(0);
});

test('a paused recording is seen again once the browser has restored a lost canvas', async () => {
  const { attach, search, seen, countFrames, node } = await openPanel();
  publish('modeChange', mode.search);
  attach(4);
  publish('searchCreated', await search(4));
  await expect.poll(countFrames).toBeGreaterThan(0);
  publish('playStateChange', playState.pause);
  const canvas = node.querySelector('canvas') as HTMLCanvasElement;
  // Does by hand what a lost context does: the canvas comes back empty. In a pause no next frame
  // would paint over that, so the panel itself has to see to the picture.
  canvas.getContext('2d')?.clearRect(0, 0, canvas.width, canvas.height);
  canvas.dispatchEvent(new Event('contextrestored'));
  await expect.poll(seen).toBe(4);
});

test('a paused recording is there at once when somebody comes back to the page, and a live picture only anew', async () => {
  const { attach, search, seen, countFrames } = await openPanel();
  const leave = () => {
    setHidden(true);
    setHidden(false);
  };
  attach(4);
  await expect.poll(seen).toBe(4);
  leave();
  // A live picture may be out of date after an absence, so the canvas stays empty until a new one
  // comes. The recorded frame of a pause is still right, and is expected below without any wait.
  expect(seen()).toBe(0);
  publish('modeChange', mode.search);
  const before = countFrames();
  publish('searchCreated', await search(4));
  await expect.poll(countFrames).toBeGreaterThan(before);
  publish('playStateChange', playState.pause);
  leave();
  expect(seen()).toBe(4);
});

/**
 * About twice the height and width that openPanel gives.
 */
const enlarge = () => publish('showPanel', 0, 721, 1281, 0, 0);

test.each([
  { frame: 'a frame that was made for a small panel', raise: enlarge, isOwn: false, more: 1 },
  {
    frame: 'a frame of low quality',
    // Above the 7 with which the selector has answered so far.
    raise: () => publish('rangeSelectorChanged', 'quality', 9),
    isOwn: false,
    more: 1,
  },
  { frame: "the camera's own frame", raise: enlarge, isOwn: true, more: 0 },
])(
  'while a search stands, $frame is replaced $more times when more can be seen',
  async ({ raise, isOwn, more }) => {
    const { first, attach, search, countFrames, countRequests } = await openPanel();
    // Settled before the search begins, so that its first frame is already of the kind in
    // question. The camera's own frame gains nothing from a larger panel, hence no replacement in
    // that case.
    first.server.service.jpegForwarding = new ServiceJpegForwardingSettings(isOwn, 0, 0);
    publish('modeChange', mode.search);
    attach(4);
    const found = await search(4);
    publish('searchCreated', found);
    await expect.poll(countFrames).toBeGreaterThan(2);
    publish('playStateChange', playState.pause);
    const requests = await countRequests(found.searchId);
    const frames = countFrames();
    raise();
    await new Promise((resolve) => setTimeout(resolve, 2 * SIZE_REST)); // nothing tells that no frame will come
    await expect.poll(countFrames).toBe(frames + more);
    publish('showPanel', 0, 361, 641, 0, 0);
    await new Promise((resolve) => setTimeout(resolve, 2 * SIZE_REST));
    // The way back to the small size costs no request: the frame at hand has more than enough
    // pixels for it.
    expect(await countRequests(found.searchId)).toBe(requests + more);
  },
);

test('a search that takes over from another one goes on at the picture of that', async () => {
  const { attach, search, seen, countFrames, countRequests } = await openPanel();
  publish('modeChange', mode.search);
  attach(4);
  publish('searchCreated', await search(4));
  await expect.poll(seen).toBe(4);
  const next = await search(4);
  // No "searchDestroyed" goes before it. The picture of the first search therefore stays until the
  // second one has its own, and the canvas is never empty in between.
  publish('searchCreated', next);
  expect(seen()).toBe(4);
  const frames = countFrames();
  await expect.poll(countFrames).toBeGreaterThan(frames + 2);
  expect(await countRequests(next.searchId)).toBeGreaterThan(2);
});

test('a searched camera that is deleted leaves its panel alone, and comes back with the next search', async () => {
  const { first, node, attach, search, seen, countRequests } = await openPanel();
  publish('modeChange', mode.search);
  attach(4);
  const found = await search(4, 5);
  publish('searchCreated', found);
  await expect.poll(seen).toBe(4);

  const { cameras } = first;
  const list = (listed: typeof cameras) => {
    first.cameras = listed;
    publish('serverCamerasUpdated', first.server, listed);
  };
  // Takes out the camera at index 3, which is number 4. Camera 5 remains, so the search itself
  // still has something to play.
  list(cameras.toSpliced(3, 1));
  expect(seen()).toBe(0);
  await expect.poll(() => node.textContent).toContain(`Not available on ${first.server.name}.`);
  const requests = await countRequests(found.searchId);
  publish('playStateChange', playState.play);
  publish('showPanel', 0, 301, 401, 0, 0);
  expect(await countRequests(found.searchId)).toBe(requests);

  const without = await search(5);
  publish('searchDestroyed');
  publish('searchCreated', without);
  // The camera is back, but the current search was made without it. The panel therefore says that
  // there is no video, and sends no request under that search.
  list(cameras);
  await expect.poll(() => node.textContent).toContain('No Video');
  expect(await countRequests(without.searchId)).toBe(0);

  publish('showPanel', 0, 361, 641, 0, 0);
  publish('searchDestroyed');
  publish('searchCreated', await search(4, 5));
  await expect.poll(seen).toBe(4);
});

test('a search pauses when none of its cameras can be had, and not for a single one, and then shows where it stands by itself', async () => {
  const { demo, first, attach, search, seen, countFrames } = await openPanel();
  const { node, signal } = addPanelNode();
  // A second panel, for camera 5. From here on "node" is its node, not that of the panel which
  // openPanel made.
  new Panel({ node, index: 1, streamId: 'two', signal });
  publish('showPanel', 1, 361, 641, 0, 0);
  const pauses = vi.fn();
  // Listens next to the subscription at the top, which turns the wish into a real change of the
  // play state. The pause thus takes effect as well as being counted.
  subscribe('changePlayState', pauses, signal);
  publish('modeChange', mode.search);
  attach(4);
  publish('attachItemPanel', 1, first.cameras[4] ?? -1);
  publish('searchCreated', await search(4, 5));
  await expect.poll(seen).toBe(4);

  // Refuses camera 5 alone. The frames counted below then come from camera 4, and show that the
  // search plays on for the panel that still gets some.
  await demo.answer({ path: urls.video, camera: `${first.cameras[4]?.id}` }, { status: 404 });
  await expect.poll(() => node.textContent).toContain('Connection Error');
  const frames = countFrames();
  await expect.poll(countFrames).toBeGreaterThan(frames + 3);
  expect(pauses).not.toHaveBeenCalled();

  await demo.answer(urls.video, { status: 404 });
  await expect.poll(() => pauses.mock.lastCall).toEqual([playState.pause]);
  await expect.poll(() => document.querySelectorAll('.panelMsg')).toHaveLength(2);
  // Nothing is published after this: although the search is paused, both panels must get the frame
  // at which it stands and take back their texts.
  await demo.release(urls.video);
  await expect.poll(() => document.querySelectorAll('.panelMsg, .late')).toHaveLength(0);
});
