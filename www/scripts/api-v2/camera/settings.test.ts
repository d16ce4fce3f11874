/*
 * Changes the name of a camera and lifts its protection by password, both against a demo web
 * service, and compares the local camera with what the recorder tells afterwards. The last test
 * covers an old web service on another site, where the outcome of a form post can't be read.
 */
import { expect, test } from 'vitest';
import { answerOf, refusal } from '../../../../test/browser/answerOf';
import { startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';

const { urls, ResponseStatus } = KZWEB2;

test('a camera is renamed here and on its recorder, and on no other', async () => {
  const { fetchCamera } = await startDepot();
  const camera = await fetchCamera('aisle');
  // The ampersand would split the field in two if the name were sent without encoding.
  const answer = await answerOf((callback) => camera.setName(callback, 'Gang 3 & 4'));
  expect(answer).toEqual([new ResponseStatus(true), camera]);
  const other = await startDepot();
  // Fetched anew, so that the names come from the recorders and not from the object just renamed.
  const listed = [await fetchCamera('aisle'), await other.fetchCamera('aisle')];
  expect([camera, ...listed].map(({ name }) => name)).toEqual(['Gang 3 & 4', 'Gang 3 & 4', 'Aisle 3']);
});

// An empty name fails although the prepared answer would report success, so it is turned down
// before that answer counts. A reply with success false is a refusal and keeps its own text; an
// empty reply confirms nothing and gets the general one.
test.each([
  { name: '', body: { success: true }, errorText: 'New name required' },
  {
    name: 'Hall',
    body: { success: false, errorText: 'Not permitted' },
    errorText: 'Not permitted',
    isRefused: true,
  },
  { name: 'Hall', body: {}, errorText: 'An error occurred.' },
])('a camera keeps its name: $errorText', async ({ name, body, errorText, isRefused }) => {
  const { demo, fetchCamera } = await startDepot();
  const camera = await fetchCamera('aisle');
  await demo.answer(urls.camera, { body });
  const answer = await answerOf((callback) => camera.setName(callback, name));
  expect([answer, camera.name]).toEqual([
    [isRefused ? refusal(errorText) : new ResponseStatus(false, errorText)],
    'Aisle 3',
  ]);
});

test.each([
  { password: 'racks', status: new ResponseStatus(true) },
  { password: 'wrong', status: refusal('Invalid password') },
  { password: '', status: new ResponseStatus(false, 'Password required') },
])('only the right password lifts the protection: "$password"', async ({ password, status }) => {
  const { fetchCamera } = await startDepot();
  const camera = await fetchCamera('serverRoom');
  const [reported] = await answerOf((callback) => camera.overrideRVW(callback, password));
  expect(reported).toEqual(status);
  // The protection remains configured, and just the override follows the outcome. The freshly
  // fetched camera shows that the recorder has kept it as well.
  const expected = { isRVWConfigured: true, isRVWOverride: reported.success };
  expect([camera, await fetchCamera('serverRoom')]).toMatchObject([expected, expected]);
});

test('an old web service on another site gets forms, so that no password stands in an address', async () => {
  const { fetchCamera, sentTo } = await startDepot({ version: '7.5.0.0' });
  const camera = await fetchCamera('serverRoom');
  const renamed = await answerOf((callback) => camera.setName(callback, 'Racks'));
  const lifted = await answerOf((callback) => camera.overrideRVW(callback, 'racks'));
  expect([renamed[0], lifted[0]]).toEqual([new ResponseStatus(true), new ResponseStatus(true)]);
  // The two settings differ after a form post: the local name stays as it was, while the override
  // is set without knowing the outcome.
  expect(camera).toMatchObject({ name: 'Server Room', isRVWOverride: true });
  await expect
    .poll(async () => (await sentTo(urls.camera)).sort())
    .toEqual(['POST s=2&camera=3073&name=Racks', 'POST s=2&camera=3073&rvwPassword=racks']);
});
