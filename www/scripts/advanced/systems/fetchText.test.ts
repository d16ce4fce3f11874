/*
 * Runs `fetchText` against a demo web service that either refuses the question for a camera's text
 * or answers it without one, and shows that the asking ends by itself and that nothing is
 * published.
 */
import { hurry } from '@brinmoor/chain';
import { expect, test } from 'vitest';
import { urls } from '../../api-v2';
import { record } from '../address/testing/record';
import { fetchText } from './fetchText';
import { checkSession } from './keepAlive';
import { loadSystem } from './loadSystem';
import { StateManager } from './StateManager';
import { startDemoSystems } from './testing/startDemoSystems';

new StateManager();

test.each([
  { what: 'refuses it', answer: { status: 404 } },
  { what: 'answers without it', answer: { body: { success: true, camera: {} } } },
])('nobody asks for ever for the text of a camera where the system $what', async ({ answer }) => {
  const { demo, first } = await startDemoSystems({ recorders: ['warehouse'] });
  await loadSystem(first);
  const [camera] = first.cameras;
  if (!camera) throw new Error('The warehouse has no cameras.');
  const heard = record('cameraOsdRetrieved');
  await demo.answer(urls.camera, answer);
  const isAnswered = async () => (await demo.requests(urls.camera)).every(({ endedAt }) => endedAt);
  fetchText('preview', camera);
  // Six rounds give twice the chances that are needed, so that a fourth request would show.
  for (let round = 0; round < 6; round++) {
    await expect.poll(isAnswered).toBe(true);
    await checkSession(first); // which the client does as well, before it counts a failure
    await checkSession(first);
    hurry();
  }
  // `failures` goes 0, 1, 2, 3, and at `MOST_FAILURES` `isWanted` turns false.
  expect(await demo.requests(urls.camera)).toHaveLength(3);
  expect(heard).toEqual([]);
});
