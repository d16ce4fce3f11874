/*
 * Follows the user out of a search and back into it: from the timeline to thumbnails, into live
 * mode, and into a hidden tab. The tests publish what the controls would, then look at the shared
 * state, the last messages and the requests that the demo recorder got. Where a switch has to fall
 * into a wait, demo.hold keeps the answer back until demo.release. State outlives a test, so two
 * of them put back what they changed with onTestFinished.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { resultsOf } from '../../../../../test/browser/answerOf';
import { container, held, recorded, startSearching } from '../../../../../test/browser/startSearching';
import * as KZWEB2 from '../../../api-v2';
import { record } from '../../address/testing/record';
import { publish } from '../../core/bus';
import { layouts } from '../../core/layouts';
import { mode, playState, searchMode } from '../../core/types';
import { state } from '../../state/state';
import { ThumbnailPanels } from '../bar/ThumbnailPanels';

const { urls } = KZWEB2;

new ThumbnailPanels(null);

test('thumbnails are asked for once, and lead to their moment', async () => {
  const { demo, cameras, after, last, search } = await startSearching();
  search(cameras.slice(0, 1));
  publish('searchModeChange', searchMode.thumbnail);
  const { length } = state.currentPanelItems.layout;
  publish('destroyThumbnailSearch', length);
  await expect.poll(() => last('thumbnailSearchCreated')?.[1]).toEqual(after(0));
  // By now the thumbnails are found. This clearing only resets #isTold in Thumbnails; the review
  // that follows meets an equal wish and publishes the result it holds once more, hence the single
  // request expected below.
  publish('destroyThumbnailSearch', length);
  const frame = state.currentPanelItems.items[3];
  if (!(frame instanceof KZWEB2.ThumbnailSearchInfo)) throw new Error('The panel shows no thumbnail.');
  expect(await demo.requests(urls.thumbnail)).toHaveLength(1);

  publish('thumbnailPlay', frame);
  const time = frame.frameTimestamp * 1000;
  // The fourth panel stands three intervals of 66 seconds after the start, at second 198. Frame
  // timestamps are in seconds, dates in milliseconds.
  expect(time).toBe(+after(3 * 66));
  // Going more than half a second past the frame proves that the search plays from there and
  // doesn't merely stand on it.
  await expect.poll(() => Number(last('searchTimeUpdated')?.[0]) - time).toBeGreaterThan(500);
  expect(await demo.openSearches()).toEqual({ metadata: 1, search: 1, thumbnails: 0 });
});

test('where several cameras are searched, the panels have no thumbnails, and ask for one camera', async () => {
  const { cameras, search, restAt } = await startSearching();
  /** In how many panels it stands, and how many there are. */
  const count = async () => {
    await Promise.resolve(); // the panels are looked at by the end of the task
    // Splitting at a sentence that occurs nine times gives ten parts, hence the minus one.
    return [
      container.textContent.split('Choose one camera, then search.').length - 1,
      state.currentPanelItems.layout.length,
    ];
  };
  onTestFinished(() => publish('searchModeChange', searchMode.timeline));
  publish('searchModeChange', searchMode.thumbnail);
  expect(await count()).toEqual([0, 9]);
  publish('searchModeChange', searchMode.timeline);
  search();
  await restAt(0);
  publish('searchModeChange', searchMode.thumbnail);
  expect(await count()).toEqual([9, 9]);
  // The notice is set anew for each layout, so its count has to follow the number of panels. A
  // layout that didn't exist would fail as well, since no count equals undefined.
  for (const layout of [layouts[1], layouts[9], layouts[5]]) {
    if (layout) publish('changePanelLayout', layout);
    expect(await count()).toEqual([layout?.length, layout?.length]);
  }
  publish('modeChange', mode.live);
  expect(await count()).toEqual([0, 1]);
  publish('modeChange', mode.search);
  expect(await count()).toEqual([9, 9]);
  publish('showPanel', 0, 100, 100, 0, 0); // as when the window is resized
  expect(await count()).toEqual([9, 9]);

  search(cameras.slice(0, 1));
  // The notice goes as soon as the search is on its way, before any thumbnail has come.
  expect(await count()).toEqual([0, 9]);
});

test('who comes back from thumbnails of another system that are still awaited gets the timeline of that system alone', async () => {
  const { demo, cameras, after, search, restAt, second } = await startSearching({
    recorders: ['testRoom', 'testRoom'],
  });
  const [others] = await resultsOf<[KZWEB2.Camera[]]>((callback) => second.server.getCameras(callback));
  search();
  await restAt(0);
  publish('searchModeChange', searchMode.thumbnail);
  await demo.hold(urls.metadata);
  // Both recorders are of one kind. The fifth camera is taken so that it can't pass for one of the
  // first two, which the panels still hold.
  publish('retrieveSearchMetadata', second.server, others.slice(4, 5), [], after(0), after(600), false);
  publish('searchModeChange', searchMode.timeline);
  expect(held()).toEqual(cameras.slice(0, 2));
  await demo.release(urls.metadata);
  await expect.poll(held).toEqual(others.slice(4, 5));
  expect(state.searched).toMatchObject({ server: second.server, cameras: others.slice(4, 5) });
});

test.each([urls.metadata, urls.search])(
  'live mode is left alone by the answer of %s, and the search is found where it was',
  async (path) => {
    const { demo, after, search, restAt } = await startSearching();
    await demo.hold(path);
    search();
    publish('setSearchPosition', after(60), false);
    // The request has to be out before the mode changes, or there would be no late answer to test.
    await expect.poll(async () => (await demo.requests(path)).length).toBe(1);
    publish('modeChange', mode.live);
    const touched = record(
      'attachItemPanel',
      'detachItemPanel',
      'changePanelLayout',
      'changePlayState',
      'detachAudioInput',
      'loadFramePanel',
      'displayNoVideo',
      'updateSearchFramesForTime',
    );
    await demo.release(path);
    // That nothing was touched means something only once the released answer has been dealt with;
    // the request for the time shows that it was.
    await expect.poll(async () => (await demo.requests(urls.time)).length).toBe(1);
    publish('panelZoomed', 0, true, -1);
    expect(touched).toEqual([]);
    publish('modeChange', mode.search);
    await restAt(60);
    expect(state.currentPanelItems.layout.length).toBe(4);
  },
);

test('in a hidden tab a search rests, and goes on from there, unless it is listened to', async () => {
  const { demo, server, last, search, restAt, listSpeeds } = await startSearching();
  const hide = (isHidden: boolean) => {
    // A page can't hide itself, so the property is replaced and its event sent by hand.
    vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  onTestFinished(() => {
    state.audioInput = undefined;
    vi.restoreAllMocks();
  });
  const text = () => last('updatePlayStateDisplay')?.[0];
  await demo.hold(urls.metadata);
  search();
  publish('changePlayState', playState.play);
  hide(true); // while it is still being looked for
  await demo.release(urls.metadata);
  await restAt(0);
  hide(false);
  await expect.poll(text).toBe('1x');
  publish('setSearchPosition', recorded.start, false);
  await restAt(0);
  // Being hidden and shown must not start a search that stands still: this pair adds no speed to
  // the list below.
  hide(true);
  hide(false);
  publish('changeSearchSpeed', 200);
  await expect.poll(text).toBe('2x');
  hide(true);
  await expect.poll(text).toBe('Paused');
  hide(false);
  await expect.poll(text).toBe('2x');
  // In order: at rest while hidden, 1x when shown, at rest by the new position, 2x as chosen, at
  // rest when hidden, and 2x again.
  expect(await listSpeeds()).toEqual(['0', '100', '0', '200', '0', '200']);

  state.audioInput = new KZWEB2.AudioDevice(server, 1);
  hide(true);
  // Gives a speed that was wrongly sent the time to show up; with an audio input, hiding must
  // leave the list at six.
  await new Promise(requestAnimationFrame);
  expect(await listSpeeds()).toHaveLength(6);
});
