/*
 * Plays a thumbnail search through a real Panel against the demo systems, in one test. The mode,
 * the search and the panel's size go over the bus before the frame is attached, so the item finds
 * them all when it asks for its picture. Requests fail at first and are then let through; after
 * that the canvas is read back pixel by pixel, and the pointer's messages are compared in their
 * order.
 */
import { expect, onTestFinished, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { readFrameOwner } from '../../../../../demo/frameOwners';
import { resultsOf } from '../../../../../test/browser/answerOf';
import { urls } from '../../../api-v2/head/urls';
import type { ThumbnailSearch } from '../../../api-v2/video/ThumbnailSearch';
import { record } from '../../address/testing/record';
import { publish, subscribe } from '../../core/bus';
import { mode, searchMode } from '../../core/types';
import { loadSystem } from '../../systems/loadSystem';
import { StateManager } from '../../systems/StateManager';
import { startDemoSystems } from '../../systems/testing/startDemoSystems';
import { Panel } from '../Panel';
import { addPanelNode } from '../testing/addPanelNode';
import { recordedTenMinutes } from '../testing/recordedTenMinutes';

new StateManager();
subscribe('getRangeSelectorValue', (name) => publish('rangeSelectorValue', name, name === 'size' ? 50 : 7));

test('a frame of a thumbnail search keeps its shape above its bar, also when the first requests fail', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['testRoom'] });
  await loadSystem(first);
  // The search mode is shared by the page, so it is put back even when an expectation fails.
  onTestFinished(() => publish('searchModeChange', searchMode.timeline));
  const { node, signal } = addPanelNode();
  publish('searchModeChange', searchMode.thumbnail);
  publish('modeChange', mode.search);
  new Panel({ node, index: 0, streamId: 'one', signal });
  publish('showPanel', 0, 301, 401, 0, 0);

  const camera = first.cameras[8];
  const { start, end } = recordedTenMinutes();
  const [search] = await resultsOf<[ThumbnailSearch]>((callback) =>
    camera?.getThumbnailSearch(callback, start, end, 60),
  );
  // The 60 given here returns below as the interval in `changeTimelineBackground`.
  publish('thumbnailSearchCreated', search, start, end, 60);
  const [frame] = search.framesInfo;
  if (!frame) throw new Error('Nothing was found.');
  await demo.forgetRequests();
  await demo.answer(urls.thumbnail, { status: 500 }, { fault: 'drop' });
  publish('attachItemPanel', 0, frame);
  // A second request while all are still dropped shows that the item tries again by itself.
  await expect.poll(async () => (await demo.requests(urls.thumbnail)).length).toBeGreaterThan(1);
  await demo.release(urls.thumbnail);

  const canvas = node.querySelector('canvas') as HTMLCanvasElement;
  /** Where the picture begins and ends in the canvas, and whose it is. */
  const seen = () => {
    const context = canvas.getContext('2d');
    const { data = [] } = context?.getImageData(200, 0, 1, 300) ?? {};
    // Four bytes make a pixel, and the first is its red. The canvas is opaque black where nothing
    // is drawn, so alpha would tell nothing.
    const isDrawn = Array.from({ length: 300 }, (_, y) => (data[4 * y] ?? 0) > 0);
    const [top, end] = [isDrawn.indexOf(true), isDrawn.lastIndexOf(true) + 1];
    const pixels = end > top ? context?.getImageData(0, top, 400, end - top) : undefined;
    return { top, end, camera: pixels && readFrameOwner(pixels).camera };
  };
  // The bar has 20 pixels of the panel's 300. In the rest, the wide picture lies in the middle.
  await expect.poll(seen).toEqual({ top: 27, end: 253, camera: 9 });
  // Half of the panel's width of 400, as the size selector answers 50; half of 225 is 112.5, which
  // becomes 113.
  const [request] = await demo.requests(urls.thumbnail);
  expect(Object.fromEntries(request?.query ?? [])).toMatchObject({ frame: '0', w: '200', h: '113' });

  await userEvent.unhover(node); // an earlier test may have left the pointer there
  // Recording begins after the pointer has left, so that this leaving isn't counted.
  const heard = record('changeTimelineBackground', 'removeTimelineBackground', 'thumbnailPlay');
  await userEvent.hover(node);
  await userEvent.dblClick(node);
  await userEvent.unhover(node);
  expect(heard).toEqual([
    ['changeTimelineBackground', 0, 60],
    ['thumbnailPlay', frame],
    ['removeTimelineBackground'],
  ]);
});
