/*
 * Drives a real panel over the bus against demo systems and reads the pixels of its canvas to tell
 * which camera and which recorded frame it shows. openPanel sets up search mode with one recorded
 * camera and returns the helpers with which each test asks for times, looks at the picture and
 * lists the stills that were fetched. The tests hold, replace or release the demo's answers in
 * between, so what they check depends on the order of these steps. Results that arrive later are
 * polled for, while a plain expect checks what must hold at that very moment.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { frameNumberAt, readFrameNumber } from '../../../../demo/frameNumbers';
import { readFrameOwner } from '../../../../demo/frameOwners';
import { resultsOf } from '../../../../test/browser/answerOf';
import { playHabit } from '../../../../test/browser/playHabit';
import { setHidden } from '../../../../test/browser/setHidden';
import { emptyUnseenCanvases } from '../../../../test/inside/habits/canvases';
import * as KZWEB2 from '../../api-v2';
import { getMetadata } from '../../api-v2/metadata/getMetadata';
import { getSearch } from '../../api-v2/search/getSearch';
import { publish, subscribe } from '../core/bus';
import { mode, playState } from '../core/types';
import { loadSystem } from '../systems/loadSystem';
import { StateManager } from '../systems/StateManager';
import { startDemoSystems } from '../systems/testing/startDemoSystems';
import { tellSearched } from '../systems/testing/tellSearched';
import { Panel } from './Panel';
import { addPanelNode } from './testing/addPanelNode';
import { recordedTenMinutes } from './testing/recordedTenMinutes';

const { urls } = KZWEB2;
const FRAME_RATE = 15;
const STILLS = { path: urls.metadata, action: 'frame' };

new StateManager();
// Answers whoever asks for a range selector's value: 100 for 'size', 7 for any other name.
subscribe('getRangeSelectorValue', (name) => publish('rangeSelectorValue', name, name === 'size' ? 100 : 7));

/** A panel with a camera of which ten minutes were recorded, in search mode, and so far without a search. */
async function openPanel() {
  const { demo, first } = await startDemoSystems({ recorders: ['testRoom'] });
  await loadSystem(first);
  const { node, signal } = addPanelNode();
  const { start, end } = recordedTenMinutes();
  const camera = first.cameras[2];
  if (!camera) throw new Error('The test room has sixteen cameras.');
  // All looks share this one object. The manager compares metadata by identity, so only then can
  // it recognise a time that it shows already.
  const [metadata] = await resultsOf<[KZWEB2.Metadata]>((callback) =>
    getMetadata(callback, [camera], start, end),
  );
  // Paused, because a change to play ends the showing of stills.
  publish('modeChange', mode.search);
  publish('playStateChange', playState.pause);
  tellSearched([camera]);
  // The bus outlives a test, so the search and the pause are taken back for the next one.
  onTestFinished(() => {
    tellSearched([]);
    publish('searchDestroyed');
    publish('playStateChange', playState.play);
  });
  new Panel({ node, index: 0, streamId: 'one', signal });
  // Height comes before width, then top and left.
  publish('showPanel', 0, 361, 641, 0, 0);
  publish('attachItemPanel', 0, camera);

  const canvas = node.querySelector('canvas') as HTMLCanvasElement;
  const read = () => canvas.getContext('2d')?.getImageData(0, 0, canvas.width, canvas.height);
  const instantAt = (second: number) => new Date(start.getTime() + second * 1000);
  const look = (second: number, panel = 0) =>
    publish('displayMetadataFrame', panel, metadata, instantAt(second));
  /** Whether the panel shows the frame of its camera at that second. */
  const shows = (second: number) => {
    const pixels = read();
    if (!pixels) return false;
    // The camera at index 2 signs its frames as number 3. Both must match, as the frame of another
    // camera or time would be a wrong picture too.
    const number = frameNumberAt(instantAt(second).getTime(), FRAME_RATE);
    return readFrameOwner(pixels).camera === 3 && readFrameNumber(pixels) === number;
  };
  /** The seconds of which the page has asked for a still. */
  const sending = vi.spyOn(window, 'fetch');
  onTestFinished(() => sending.mockRestore());
  const listAsked = () =>
    sending.mock.calls.flatMap(([address]) => {
      // Anything but a still yields false or null here, and so an empty list that flatMap drops. A
      // still for ten seconds after the start yields 10.
      const time =
        String(address).includes(urls.metadata) && new URL(String(address)).search.match(/time=([^;&]*)/);
      return time ? (Date.parse(decodeURIComponent(time[1] ?? '')) - start.getTime()) / 1000 : [];
    });
  const search = async () => {
    const [found] = await resultsOf<[KZWEB2.Search]>((callback) =>
      getSearch(callback, [camera], instantAt(0), end, true),
    );
    return found;
  };
  return { demo, node, look, shows, listAsked, search };
}

test('while a still is on its way, only the newest time is kept, and the text follows the picture', async () => {
  const { demo, node, look, shows, listAsked } = await openPanel();
  // With the answer held back, the request for second 10 stays under way while the later looks
  // arrive.
  await demo.hold(STILLS);
  look(10);
  await expect.poll(listAsked).toEqual([10]);
  look(20);
  // Meant for panel 1, so panel 0 must ignore it. Second 20 is never asked for either, since 30
  // replaces it before the first request ends.
  look(25, 1);
  look(30);
  await expect.poll(() => node.textContent).toContain('acquiring video...');
  await demo.release(STILLS);
  await expect.poll(() => shows(30)).toBe(true);
  expect(listAsked()).toEqual([10, 30]);
  expect(node.textContent).not.toContain('acquiring video...');
  // The same metadata and time as what is shown, with no request under way: nothing new may be
  // fetched.
  look(30);
  expect(listAsked()).toEqual([10, 30]);
});

// A refusal and an undecodable picture both count as failures and give the same text, whereas an
// answer without content means that nothing was recorded.
test.each([
  { kind: 'a refusal', answer: { status: 500 }, text: 'Connection Error' },
  { kind: 'nothing', answer: { status: 204 }, text: 'No Video' },
  {
    kind: 'a broken picture',
    answer: { headers: { 'Content-Type': 'image/jpeg' }, body: 'JFIF' },
    text: 'Connection Error',
  },
])('after $kind the panel says "$text", and the next still is fetched', async ({ answer, text }) => {
  const { demo, node, look, shows } = await openPanel();
  look(10);
  await expect.poll(() => shows(10)).toBe(true);
  await demo.answer(STILLS, answer);
  look(20);
  await expect.poll(() => node.textContent).toContain(text);
  await demo.release(STILLS);
  // An empty answer ends the manager's loop, so the time must be asked for again. A failed one is
  // put back and retried after a pause.
  if (text === 'No Video') look(20);
  await expect.poll(() => shows(20)).toBe(true); // after a failure it comes by itself
  expect(node.textContent).not.toContain(text);
});

test('a still is seen again where the browser has emptied its canvas unseen', async () => {
  playHabit(emptyUnseenCanvases);
  const { look, shows, listAsked } = await openPanel();
  look(10);
  await expect.poll(() => shows(10)).toBe(true);
  setHidden(true);
  setHidden(false);
  // Checked in the same task, before a new still can arrive, to prove that the canvas really was
  // emptied.
  expect(shows(10)).toBe(false);
  await expect.poll(() => shows(10)).toBe(true);
  // The lost still is forgotten first. Otherwise the second request for 10 would be skipped as
  // already shown.
  expect(listAsked()).toEqual([10, 10]);
});

test('a search that begins takes the place of the stills, and of one that is late', async () => {
  const { demo, look, shows, search } = await openPanel();
  const found = await search();
  look(0);
  await expect.poll(() => shows(0)).toBe(true);
  publish('searchCreated', found);
  // Gives the page a chance to paint, so that a still wiped too early would be noticed.
  await new Promise(requestAnimationFrame);
  expect(shows(0)).toBe(true); // until the search has the same frame

  await demo.hold(STILLS);
  // This request is still held when the search is replaced. Its picture of second 50 must not
  // cover second 0, where the new search begins.
  look(50);
  publish('loadFramePanel', 0);
  publish('searchDestroyed');
  publish('searchCreated', await search());
  await demo.release(STILLS);
  await expect.poll(() => shows(0)).toBe(true);
});
