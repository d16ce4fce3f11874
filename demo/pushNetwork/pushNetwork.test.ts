/*
 * Checks that a phone which connects late is sent the notifications it missed. The test registers
 * a token, subscribes it to the events of one siren and fires these while nobody listens; only
 * then does `connect` open a WebSocket with that token. `received` fills up in the background, so
 * its length is polled for.
 */
import { expect, onTestFinished, test } from 'vitest';
import { WebSocket } from 'ws';
import { PushNotificationClientType } from '../../www/scripts/api-v2/head/eventTypes';
import { startService } from '../testing/startService';

const SIREN = 'c86e1a35-f20d-4b79-a4c8-5e9b0d7f3162';

/** A phone that listens, with all that it has received. */
function connect(url: string, token: string) {
  const received: unknown[] = [];
  const socket = new WebSocket(`${url.replace('http', 'ws')}pushNetwork?token=${token}`);
  socket.on('message', (text) => received.push(JSON.parse(`${text}`)));
  onTestFinished(() => socket.terminate());
  return { socket, received };
}

const { APNS, FCM } = PushNotificationClientType;
const data = { guid: SIREN, source_id: '4', extra_source_id: expect.any(String), time: expect.any(String) };

test.each([
  { platform: 'iOS', type: APNS, additionalData: { data } },
  { platform: 'Android', type: FCM, additionalData: data },
])('a phone with $platform hears the last twenty notifications that it has missed', async (expected) => {
  const { type, additionalData } = expected;
  const { service, post } = await startService();
  service.setNaturalEvents(false);
  const token = `phone ${type}`;
  const { id } = (await post('pushNotification', { type, token })).body as { id: string };
  await post('eventMonitoringPush', { id, profile: 'Night Watch', guid: SIREN });
  // Events 0 to 24 are fired and the last 20 are kept, so the first that arrives is number 25 - 20
  // = 5.
  for (let number = 0; number < 25; number++) service.triggerLink(2, SIREN, 4, `${number}`);

  const { socket, received } = connect(service.url, token);
  await expect.poll(() => received).toHaveLength(20);
  expect(received[0]).toEqual({
    title: 'Night Watch',
    message: 'The siren was switched on',
    additionalData,
  });
  expect(JSON.stringify(received[0])).toContain('"extra_source_id":"5"');

  // Even an empty message from the phone is expected to bring one more, the 21st.
  socket.send('');
  await expect.poll(() => received).toHaveLength(21);
});
