/*
 * Checks what three kinds of asker get: a guard, an operator, and a request without a log-in. The
 * table compares the first two within one service, list by list. The last test asks for a camera
 * list as a script, first without the key, then with it, then with a log-in instead.
 */
import { expect, test } from 'vitest';
import type { urls } from '../../www/scripts/api-v2/head/urls';
import { startService } from '../testing/startService';

/** Recorders leave out some lists that would be empty. */
const without = (list: string): object => expect.not.objectContaining({ [list]: expect.anything() });

const notPermitted = { success: false, errorText: 'Not permitted', errorCode: 3 };

// toMatchObject lets objects hold more than the row names, but lists must have the same length. So
// one camera for the guard also proves that `Back door` is left out, and [] that nothing is
// listed. Where the whole list should be missing, `without` fails on any value of it but null or
// undefined.
test.each<{ name: keyof typeof urls; data?: Record<string, string>; guard: object; operator: object }>([
  {
    name: 'getCameraList',
    guard: { Cameras: [{ name: 'Front door' }] },
    operator: { Cameras: [{ name: 'Front door' }, { name: 'Back door' }] },
  },
  { name: 'audio', guard: without('audio'), operator: { audio: [{ name: 'Lobby mic' }] } },
  { name: 'getViewList', guard: { Views: [] }, operator: { Views: [{ name: 'Entrance' }] } },
  { name: 'map', guard: { maps: [] }, operator: { maps: [{ name: 'Ground floor' }] } },
  { name: 'groups', guard: without('groups'), operator: { groups: [{ name: 'Doors' }] } },
  { name: 'tours', guard: { tours: [] }, operator: { tours: [{ name: 'Round' }] } },
  { name: 'eventMonitoring', guard: without('profiles'), operator: { profiles: [{ name: 'Night' }] } },
  { name: 'bookmark', guard: { bookmarks: [] }, operator: { bookmarks: [{ name: 'Van' }] } },
  { name: 'trigger', guard: { Triggers: [] }, operator: { Triggers: [{ name: 'Door opener' }] } },
  { name: 'status', data: { camera: '1027' }, guard: { camera: [] }, operator: { camera: [{ id: 1027 }] } },
  {
    name: 'videoexport',
    data: {
      camera: '1027',
      start: '2024-03-05T07:08:09Z',
      end: '2024-03-05T07:09:09Z',
      name: 'Door',
      format: 'mp4',
    },
    guard: notPermitted,
    operator: { filenames: ['Door.mp4'] },
  },
  { name: 'users', guard: notPermitted, operator: notPermitted },
  { name: 'deviceTypes', guard: notPermitted, operator: notPermitted },
  {
    name: 'devices',
    guard: { devices: [{ name: 'Front door' }] },
    operator: { devices: [{ name: 'Front door' }, { name: 'Back door' }] },
  },
])('$name gives the guard and the operator what they may have', async ({ name, data, guard, operator }) => {
  const { get, logIn } = await startService({ recorders: ['northGate'] });
  const ask = async (s: string) => (await get(name, { ...data, s })).body;
  expect(await ask(await logIn(1, 'guard', 'door'))).toMatchObject(guard);
  expect(await ask(await logIn(1, 'operator', 'pä ss&1'))).toMatchObject(operator);
});

test('a script that any page could ask for needs the key of the web service, unless a log-in proves who asks', async () => {
  const { ask, get, logIn } = await startService({ recorders: ['northGate', 'warehouse'] });
  // The key is to be had without a log-in, and is then sent with `s=12`, which comes from no
  // log-in.
  const { key } = (await get('resourceKey', { output: 'json' })).body as { key: string };
  const s = await logIn(1, 'guard', 'door');
  const script = async (query: string) => (await ask(`cameralist.web?callback=read&${query}`)).body;
  // The refusal is wrapped in the callback as well, so that the script that asked gets to read it.
  expect(await script('s=12')).toBe('read({"success":false,"errorText":"Resource key required"});');
  expect(await script(`s=12&key=${key}`)).toContain('"Front door"');
  expect(await script(`s=${s}`)).toContain('"Front door"');
});
