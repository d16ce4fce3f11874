/*
 * Starts a demo service for each case and checks how it takes callback names and forms with ";"
 * between their fields.
 */
import { expect, test } from 'vitest';
import { urls } from '../www/scripts/api-v2/head/urls';
import { startService } from './testing/startService';

// Each part between dots must begin with a letter, "_" or "$", so "a..b" and the empty name fail
// too. A refusal comes unwrapped.
test.each([
  { callback: 'reply1', status: 200 },
  { callback: 'kzweb.processServers', status: 200 },
  { callback: 'alert(1);a', status: 400 },
  { callback: 'a..b', status: 400 },
  { callback: '', status: 400 },
])('a script that is to call "$callback" is answered with $status', async ({ callback, status }) => {
  const { get } = await startService();
  const { body, ...reply } = await get('getServerList', { callback });
  expect(reply.status).toBe(status);
  if (status === 200) expect(body).toMatch(`${callback}({`);
  else expect(body).toMatchObject({ success: false });
});

// The ";" are replaced before decoding, so the "%26" stays within the password, which arrives as
// "pä ss&1".
test('older clients part the fields of a form with ";"', async () => {
  const { service, ask } = await startService({ recorders: ['northGate'] });
  const headers = { 'Content-Type': 'application/x-www-form-urlencoded' };
  const body = 's=1;u=operator;p=p%C3%A4+ss%261;l=1';
  expect((await ask(urls.login, { method: 'POST', headers, body })).body).toMatchObject({ success: true });
  expect(service.openSessions(1)).toBe(1);
});
