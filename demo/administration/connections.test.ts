/*
 * Checks that taking away the access to a recorder also ends streams that are already running,
 * whether its connection is deleted or loses its passthrough.
 */
import { expect, test } from 'vitest';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { openStream } from '../testing/openStream';
import { startService } from '../testing/startService';

/**
 * The same number names the recorder in a stream and its connection in the administration.
 */
const s = '20';

test.each([
  { change: 'deleted', method: 'DELETE' },
  { change: 'locked', method: 'PUT' },
])('when an open recorder is $change, nobody goes on watching it', async ({ method }) => {
  const { service, ask, get, post } = await startService({ recorders: ['testRoom'] });
  const { body } = await post('serviceConfigToken', { u: 'admin', p: 'service' });
  const { auth } = body as { auth: string };
  const stream = await openStream(service, `s=${s}&camera=1`);
  await stream.next();

  const connection = { auth, id: s, address: '10.40.0.11', port: '22609', passthrough: 'false' };
  await ask(urls.serviceConfigServers, { method, body: new URLSearchParams(connection) });

  // A stream that stayed open would let the test run into its time limit here.
  await stream.closed;
  expect((await get('video', { s, camera: 1 })).status).not.toBe(200);
});
