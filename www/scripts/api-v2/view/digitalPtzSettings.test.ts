import { expect, test } from 'vitest';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import { startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';

const { urls, ResponseStatus } = KZWEB2;

type Created = [KZWEB2.Camera, KZWEB2.DigitalPtzRectangle];

const stored = { x: 320, y: 180, width: 640, height: 360 };

/** The depot's view whose second panel shows a part of the canteen, and a new digital-PTZ view of that camera. */
async function startView(version?: string) {
  const started = await startDepot({ version });
  const { service, depot, fetchCamera } = started;
  const [views] = await resultsOf<[KZWEB2.View[], unknown]>((callback) => service.getViews(callback, depot));
  const view = views.find(({ name }) => name === 'Reception & Canteen');
  if (!view) throw new Error('The depot has no such view.');
  const camera = await fetchCamera('canteen');
  const [digital] = await resultsOf<Created>((callback) =>
    camera.createDigitalPtzCamera(callback, 'panorama'),
  );
  return { ...started, view, camera, digital };
}

test.each([
  { version: '24.09.1.0', named: 'viewid=6' },
  { version: '8.1.0.0', named: 'view=Reception & Canteen' },
])('the settings of a panel are applied by $named', async ({ version, named }) => {
  const { view, camera, digital, sentTo } = await startView(version);

  const answer = await answerOf((callback) => view.applyDigitalPtzSettingsForSlot(callback, 1, digital));

  expect(answer).toEqual([new ResponseStatus(true), digital]);
  expect((await sentTo(urls.digitalPtz)).at(-1)).toBe(
    `GET s=2&ptz=${digital.id}&folder=Inside&slot=1&${named}`,
  );
  const shown = await resultsOf<Created>((callback) => digital.getDigitalPtzRectangle(callback));
  const anew = await resultsOf<Created>((done) =>
    camera.createDigitalPtzCamera(done, 'panorama', undefined, view, 1),
  );
  expect([shown[1], anew[1]]).toEqual([stored, stored]);
});

test.each([
  { slot: 0, change: {}, errorText: 'This view slot does not support digital PTZ.' },
  { slot: 9, change: {}, errorText: 'This view slot does not support digital PTZ.' },
  { slot: 1, change: { ptzType: 'standard' }, errorText: 'The provided camera is not a digital PTZ camera.' },
  {
    slot: 1,
    change: { sourceCamera: { id: 257 } },
    errorText: 'The provided digital PTZ camera is not derived from the camera for this slot.',
  },
  {
    slot: 1,
    change: { digitalPtzType: 'dewarp' },
    errorText: 'The provided digital PTZ camera is not the correct type for this slot.',
  },
])('panel $slot refuses a camera with $change', async ({ slot, change, errorText }) => {
  const { view, digital, sentTo } = await startView();
  Object.assign(digital, change);
  const answer = await answerOf((callback) => view.applyDigitalPtzSettingsForSlot(callback, slot, digital));
  expect(answer).toEqual([new ResponseStatus(false, errorText)]);
  expect(await sentTo(urls.digitalPtz)).toHaveLength(1);
});
