/*
 * Checks who may change a camera's name or its text through the camera route, and that a refused
 * change leaves the settings as they were. A second test gives three kinds of request to the same
 * address different answers, to show that the service tells them apart.
 */
import { mapValues, omit } from 'es-toolkit';
import { expect, test } from 'vitest';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { nameAndClock } from '../site/cameraSettings';
import { startService } from '../testing/startService';

const TEST_ROOM = 20;
/**
 * The settings as a form sends them, in text. The first test compares the stored result with
 * nameAndClock itself, so numbers and booleans have to be read back as such.
 */
const text = mapValues(nameAndClock, String);

test.each([
  { who: 'keeper', password: 'lens', sent: 'a name', data: { name: 'Gate' }, isTaken: true },
  { who: 'keeper', password: 'lens', sent: 'a text', data: text, isTaken: true },
  { who: 'keeper', password: 'lens', sent: 'half a text', data: omit(text, ['fontSize']), isTaken: false },
  { who: 'watcher', password: 'screen', sent: 'a name', data: { name: 'Gate' }, isTaken: false },
  { who: 'watcher', password: 'screen', sent: 'a text', data: text, isTaken: false },
])('a camera that gets $sent from the $who takes it: $isTaken', async ({ who, password, data, isTaken }) => {
  const { service, post, logIn } = await startService({ recorders: ['testRoom'] });
  // Taken before the request, as it is what a refused change must still equal.
  const before = service.getCameraSettings(TEST_ROOM, 1);
  const s = await logIn(TEST_ROOM, who, password);
  expect((await post('camera', { s, camera: 1, ...data })).body).toMatchObject({ success: isTaken });

  const changed = 'name' in data ? { ...before, name: 'Gate' } : { ...before, osd: nameAndClock };
  expect(service.getCameraSettings(TEST_ROOM, 1)).toEqual(isTaken ? changed : before);
  expect(service.openLogins()).toEqual({ recorder: 1, service: 0, archive: 0, device: 0 });
});

test('reading a camera, renaming it and changing its text are steered apart', async () => {
  const { service, get, post } = await startService({ recorders: ['testRoom'] });
  service.answer({ path: urls.camera, method: 'GET' }, { status: 501 });
  service.answer({ path: urls.camera, parameter: 'name' }, { status: 502 });
  service.answer({ path: urls.camera, parameter: 'position' }, { status: 503 });
  const camera = { s: TEST_ROOM, camera: 1 };
  // The three requests run together, and Promise.all keeps their order, so each status can be
  // matched to its request.
  const replies = [
    get('camera', camera),
    post('camera', { ...camera, name: 'Gate' }),
    post('camera', { ...camera, ...text }),
  ];
  expect((await Promise.all(replies)).map(({ status }) => status)).toEqual([501, 502, 503]);
});
