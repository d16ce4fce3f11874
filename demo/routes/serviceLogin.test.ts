/*
 * Checks who gets an answer from a web service that asks for a log-in of its own, and how
 * administration tokens are accepted. Each test starts its own service, gets a token where it
 * needs one, and compares the replies with and without it.
 */
import { expect, test } from 'vitest';
import { startService } from '../testing/startService';

test('a web service behind the Tessaly Manager answers only to those who logged in to it', async () => {
  const { service, get, post } = await startService({ serviceLogin: 'qdm' });
  const listRecorders = async (token: string) =>
    (await get('getServerList', {}, { Authorization: `Bearer ${token}` })).status;
  const logIn = async () => {
    // The umlaut, the space and the ampersand would show a mistake in how the form is encoded.
    const { body } = await post('auth', { username: 'operator', password: 'pä ss&1' });
    return (body as { token: string }).token;
  };
  expect((await get('auth')).body).toMatchObject({ type: 'qdm', info: { url: expect.any(String) } });
  // The version is open to all, even before any log-in.
  expect((await get('version')).status).toBe(200);
  expect((await post('auth', { username: 'operator', password: 'x' })).body).toEqual({
    success: false,
    errorText: 'Invalid user name or password',
  });
  expect(await listRecorders('guessed')).toBe(401);
  const token = await logIn();
  expect(await listRecorders(token)).toBe(200);
  service.endSessions();
  // The same token as two lines above: it was valid until the sessions ended.
  expect(await listRecorders(token)).toBe(401);
});

test('an administration token counts in the header and in the parameter, and a wrong one is refused', async () => {
  const { get, post } = await startService();
  const { headers } = await post('serviceConfigToken', { u: 'admin', p: 'service' });
  const token = headers.get('X-Service-Authorization') ?? '';
  // Sends the token as a parameter, in the header or both, and reads the refusal from the body,
  // not from the status.
  const isRefused = async (auth: string, header?: string) => {
    const sent = header ? { 'X-Service-Authorization': `Bearer ${header}` } : undefined;
    return ((await get('health', { auth }, sent)).body as { success: boolean }).success === false;
  };
  expect([await isRefused(token), await isRefused('', token)]).toEqual([false, false]);
  expect([await isRefused('guessed'), await isRefused('', 'guessed')]).toEqual([true, true]);
});

// `media` holds the parameters that tell a load by address from the other operations on the same
// path.
test.each<{ name: 'map' | 'audio' | 'metadata' | 'videoexport'; media: Record<string, string> }>([
  { name: 'map', media: { map: '1' } },
  { name: 'audio', media: { a: '99' } },
  { name: 'metadata', media: { action: 'frame' } },
  { name: 'videoexport', media: { export: 'e1', action: 'download' } },
])(
  'of $name, only what is loaded by its address alone is open before the log-in',
  async ({ name, media }) => {
    const { get } = await startService({ serviceLogin: 'qdm' });
    expect((await get(name, { s: 2 })).status).toBe(401);
    // Only 401 is ruled out, since the request may still fail for another reason, such as an
    // export that doesn't exist.
    expect((await get(name, { s: 2, ...media })).status).not.toBe(401);
  },
);
