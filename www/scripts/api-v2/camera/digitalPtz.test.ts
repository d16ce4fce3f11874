/*
 * Follows digital-PTZ views through their life: how they are made, steered, read, deleted, and
 * made anew where the last one was left. The earlier tests work on the camera methods directly and
 * compare the callbacks' answers with the requests that arrived. The later ones go through
 * beginView with one shared DigitalPtzView record, which carries the place from one view to the
 * next. Several of them hold replies back and release them later, to fix an order of events that
 * would otherwise be left to chance.
 */
import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';
import { beginView } from './beginView';
import { learnPlace } from './learnPlace';

const { urls, ptzDirections, DigitalPtzRectangle, ResponseStatus } = KZWEB2;
const { normal, dewarp, panorama } = KZWEB2.digitalPtzTypes;

const succeeded = new ResponseStatus(true);
/**
 * What a new view of the reception camera shows before it is steered.
 */
const whole = new DigitalPtzRectangle(0, 0, 1280, 720);

/**
 * The origin is passed on as it is: a search id, a stored view and its slot. A failed creation
 * brings no camera, and throwing here keeps the later expectations from failing for a misleading
 * reason.
 */
async function createView(source: KZWEB2.Camera, ...origin: [searchId?: string, KZWEB2.View?, number?]) {
  const [, view] = await answerOf((callback) => source.createDigitalPtzCamera(callback, normal, ...origin));
  if (!(view instanceof KZWEB2.Camera)) throw new Error('No view was made.');
  return view;
}

test('a view is made, moved and deleted', async () => {
  const { fetchCamera, sentTo } = await startDepot();
  const reception = await fetchCamera('reception');
  const view = await createView(reception);
  expect(view).toMatchObject({
    id: 9001,
    name: 'Reception',
    ptz: true,
    ptzType: 'digital',
    digitalPtzType: normal,
    formats: ['transcodedJpeg'],
  });
  expect(reception).toMatchObject({ id: '1537', ptz: false, formats: expect.arrayContaining(['jpeg']) });
  // Polled, because the view may be reported before the command for its speed has arrived.
  await expect.poll(() => sentTo(urls.ptz)).toEqual([expect.stringContaining('camera=9001&zpeed=50')]);

  const canMove = (direction: string) => answerOf((callback) => view.ptzCanMove(callback, direction));
  const read = () => answerOf((callback) => view.getDigitalPtzRectangle(callback));
  expect(await read()).toEqual([succeeded, view, whole]);
  const applied = await answerOf((callback) => view.setDigitalPtzRectangle(callback, 900, 10, 500, 300));
  // From 900, a width of 500 would reach 1400, beyond the 1280 of the picture. The part is moved
  // back to 1280 − 500 = 780 and keeps its size.
  expect(applied).toEqual([succeeded, view, new DigitalPtzRectangle(780, 10, 500, 300)]);
  // 780 + 500 = 1280 is the right edge, so the only way left is to the left, where a step leads to
  // 770.
  expect(await canMove(ptzDirections.right)).toEqual([succeeded, false]);
  expect(await canMove(ptzDirections.left)).toEqual([succeeded, true]);
  view.ptzMove(ptzDirections.left);
  await expect.poll(async () => (await read())[2]).toEqual(new DigitalPtzRectangle(770, 10, 500, 300));

  const remove = () => answerOf((callback) => view.deleteDigitalPtzCamera(callback));
  // The first deletion gives back the source camera. A second one fails with the web service's own
  // words.
  expect(await remove()).toEqual([succeeded, reception]);
  expect(await remove()).toEqual([new ResponseStatus(false, 'Unknown view')]);
  expect(await read()).toEqual([new ResponseStatus(false, 'An error occurred.')]);
});

test('a view over a search goes by the id of the search, and its source camera does not', async () => {
  const { demo, fetchCamera, sentTo } = await startDepot();
  const reception = await fetchCamera('reception');
  await demo.answer(urls.digitalPtz, { body: { success: true, ptzId: 9001 } });
  const view = await createView(reception, 'S9');
  await answerOf((callback) => view.deleteDigitalPtzCamera(callback));
  // The search id takes the place of the session id in both requests, and in the view's frames
  // below. The source camera keeps its session.
  expect(await sentTo(urls.digitalPtz)).toEqual([
    expect.stringMatching(/^GET s=S9&camera=1537&type=normal&cacheBreak=\d+$/),
    expect.stringMatching(/^POST s=S9&ptz=9001&action=delete&key=\w+$/),
  ]);
  expect(view.getFrame(320, 180, 5)).toContain('?s=S9;camera=9001;');
  expect(reception.getFrame(320, 180, 5)).toContain('?s=2;camera=1537;');
});

// A slot of 0 counts as one. A stored view goes by its id or, where it has none, by its name, and
// without a slot it isn't mentioned at all.
test.each([
  { id: '4', slot: 0, sent: '&viewid=4&slot=0' },
  { id: '', slot: 2, sent: '&view=Office&slot=2' },
  { id: '4', slot: undefined, sent: '' },
])('a view for the panel $slot of the stored view $id asks with $sent', async ({ id, slot, sent }) => {
  const { fetchCamera, sentTo } = await startDepot();
  const stored = Object.assign(new KZWEB2.View('Office'), { id });
  await createView(await fetchCamera('reception'), undefined, stored, slot);
  expect(await sentTo(urls.digitalPtz)).toEqual([expect.stringMatching(`cacheBreak=\\d+${sent}$`)]);
});

test('a new view is reported although its speed cannot be sent', async () => {
  const { service, fetchCamera } = await startDepot();
  const reception = await fetchCamera('reception');
  service.setResourceKey('');
  const view = await createView(reception);
  // The speed is sent on the side, so its refusal must not cost the user the view. Deletion is
  // what the caller asked for, and throws.
  expect(view.getPtzSpeed()).toBeUndefined();
  expect(() => view.deleteDigitalPtzCamera()).toThrow('CSRF enforced, passthrough will not work.');
});

test('a view without an id is none', async () => {
  const { demo, fetchCamera } = await startDepot();
  const reception = await fetchCamera('reception');
  // The reply claims success, yet without a ptzId there is nothing to steer, so the callback gets
  // a failure and no camera.
  await demo.answer(urls.digitalPtz, { body: { success: true } });
  const answer = await answerOf((callback) => reception.createDigitalPtzCamera(callback, normal));
  expect(answer).toEqual([new ResponseStatus(false, 'An error occurred.')]);
});

test('a rectangle that went as a form, whose reply is lost, is read back', async () => {
  const { demo, fetchCamera } = await startDepot({ version: '7.5.0.0' });
  const view = await createView(await fetchCamera('reception'));
  const applied = new DigitalPtzRectangle(8, 16, 320, 180);
  // Laid down only after the view was made, since both use the same address. Its 8 and 16 differ
  // from the 10 and 20 asked for, which shows that the answer was read back and not just repeated.
  await demo.answer(urls.digitalPtz, { body: { success: true, ...applied } });
  const answer = await answerOf((callback) => view.setDigitalPtzRectangle(callback, 10, 20, 320, 180));
  expect(answer).toEqual([succeeded, view, applied]);
});

test('nothing is sent for a camera that offers no such view, or is none', async () => {
  const { fetchCamera, sentTo } = await startDepot();
  const [aisle, reception] = [await fetchCamera('aisle'), await fetchCamera('reception')];
  const answers: unknown[] = [];
  const keep = ({ errorText }: KZWEB2.ResponseStatus) => answers.push(errorText);
  const operations = [
    (camera: KZWEB2.Camera) => camera.getDigitalPtzRectangle(keep),
    (camera: KZWEB2.Camera) => camera.setDigitalPtzRectangle(keep, 0, 0, 320, 180),
    (camera: KZWEB2.Camera) => camera.deleteDigitalPtzCamera(keep),
  ];
  // The aisle camera offers no such views, which throws at once. The reception camera offers them
  // but isn't one itself, which the callback hears instead.
  for (const operate of operations) {
    expect(() => operate(aisle)).toThrow('Camera does not support digital PTZ.');
    operate(reception);
  }
  // One answer for each operation, all from the reception camera: what throws must not call back
  // as well.
  expect(answers).toEqual(operations.map(() => 'This camera is not a digital PTZ camera.'));
  expect(() => aisle.createDigitalPtzCamera(keep, normal)).toThrow('Camera does not support digital PTZ.');
  expect(() => reception.createDigitalPtzCamera(keep, dewarp)).toThrow('this type of digital PTZ.');
  expect(await sentTo(urls.digitalPtz)).toEqual([]);
});

/** The panorama of a fisheye camera, and a way to have it made. */
async function startPanorama() {
  const { demo, fetchCamera } = await startDepot();
  const canteen = await fetchCamera('canteen');
  // One record for all views that make produces. It remembers where the last one was left, so a
  // new record for each would lose what these tests are about.
  const record = new KZWEB2.DigitalPtzView(panorama);
  const make = async () => {
    const [, view] = await answerOf((callback) => beginView(canteen, record, callback));
    if (!(view instanceof KZWEB2.Camera)) throw new Error('No view was made.');
    return view;
  };
  /** Each with the view that was sent there. */
  const listRecalls = async () =>
    (await demo.requests(urls.ptz)).flatMap(({ form }) => {
      // Other commands to the same address, such as the one for the speed, have no preset and are
      // dropped by the empty list.
      const fields = new Map(form);
      return fields.has('preset') ? `${fields.get('camera')} ${fields.get('preset')}` : [];
    });
  return { demo, record, make, listRecalls };
}

test.each<{ left: string; steer: (view: KZWEB2.Camera, callback: () => void) => void }>([
  { left: 'at a preset', steer: (view, callback) => view.recallPtzPreset('2', callback) },
  { left: 'at a part', steer: (view, callback) => view.setDigitalPtzRectangle(callback, 300, 200, 400, 100) },
  {
    left: 'after a step, about which somebody has asked',
    // A step doesn't say where it leads. The callback runs only after learnPlace has asked, so
    // that the place is known before the next view is made.
    steer(view, callback) {
      view.ptzMove(ptzDirections.zoomIn);
      void learnPlace(view).then(callback);
    },
  },
])('a view that was left $left begins there when it is made anew', async ({ steer }) => {
  const { make } = await startPanorama();
  const lookOf = async (view: KZWEB2.Camera) =>
    (await answerOf((callback) => view.getDigitalPtzRectangle(callback)))[2];
  const first = await make();
  const start = await lookOf(first);
  await new Promise<void>((resolve) => steer(first, resolve));
  const left = await lookOf(first);
  // Without this, the test would pass even if steering did nothing, since both views would then
  // show the start.
  expect(left).not.toEqual(start);
  expect(await lookOf(await make())).toEqual(left);
});

test('a preset that is chosen while the view is being made anew is where that begins', async () => {
  const { demo, make, listRecalls } = await startPanorama();
  const first = await make();
  await answerOf((callback) => first.recallPtzPreset('1', callback));
  await demo.hold(urls.ptz);
  const making = make();
  // The new view must be on its way to preset 1 before the user chooses preset 2. Otherwise it
  // would go straight to 2, and beginView would have nothing to repeat.
  await expect.poll(listRecalls).toHaveLength(2);
  first.recallPtzPreset('2');
  await demo.release(urls.ptz);
  const { id } = await making;
  // The old view's recalls are in the list too, so only those of the new id are compared: first
  // the remembered preset, then the one chosen meanwhile.
  expect((await listRecalls()).filter((recall) => recall.startsWith(`${id} `))).toEqual([
    `${id} 1`,
    `${id} 2`,
  ]);
});

test('a view that is made several times at once is sent to its preset once each time', async () => {
  const { demo, record, make, listRecalls } = await startPanorama();
  record.start = { presetId: '2' };
  // Held until all three requests are there, so that the views really come into being side by
  // side.
  await demo.hold(urls.digitalPtz);
  const making = [make(), make(), make()];
  await expect.poll(() => demo.requests(urls.digitalPtz)).toHaveLength(3);
  await demo.release(urls.digitalPtz);
  const made = await Promise.all(making);
  // Sorted, because the order of arrival is open. A view gets its record only after it has reached
  // its start, so its own recall doesn't count as a new wish that would send the others again.
  expect((await listRecalls()).toSorted()).toEqual(made.map(({ id }) => `${id} 2`).toSorted());
});

test('what is answered late says nothing of where a newer command has led', async () => {
  const { demo, record, make } = await startPanorama();
  const view = await make();
  // Holds the replies about the rectangle only. The preset goes to another address and gets
  // through, so that the older commands are answered after it.
  await demo.hold(urls.digitalPtz);
  const set = answerOf((callback) => view.setDigitalPtzRectangle(callback, 300, 200, 400, 100));
  const asked = learnPlace(view);
  view.recallPtzPreset('2');
  await demo.release(urls.digitalPtz);
  await Promise.all([set, asked]);
  // Neither late answer may replace the preset, which is the newest wish.
  expect(record.start).toEqual({ presetId: '2' });
});
