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
  publish('thumbnailSearchCreated', search, start, end, 60);
  const [frame] = search.framesInfo;
  if (!frame) throw new Error('Nothing was found.');
  await demo.forgetRequests();
  await demo.answer(urls.thumbnail, { status: 500 }, { fault: 'drop' });
  publish('attachItemPanel', 0, frame);
  await expect.poll(async () => (await demo.requests(urls.thumbnail)).length).toBeGreaterThan(1);
  await demo.release(urls.thumbnail);

  const canvas = node.querySelector('canvas') as HTMLCanvasElement;
  const bar = node.querySelector('.thumbnailOsdContainer') as HTMLElement;
  // The camera is wide, so the panel has room above and below its picture.
  const seen = () => {
    const pixels = canvas.getContext('2d')?.getImageData(0, 38, 400, 225 - bar.offsetHeight);
    return pixels && readFrameOwner(pixels).camera;
  };
  await expect.poll(seen).toBe(9);
  const [request] = await demo.requests(urls.thumbnail);
  expect(Object.fromEntries(request?.query ?? [])).toMatchObject({ frame: '0', w: '200', h: '113' });

  await userEvent.unhover(node); // an earlier test may have left the pointer there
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
