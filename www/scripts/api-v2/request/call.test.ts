import { expect, test } from 'vitest';
import { startDemo } from '../../../../test/browser/demo';
import { sendHttp } from './http';

test('a request reaches the demo web service and comes back', async () => {
  const demo = await startDemo({ version: '24.09.1.0' });
  const reply = await new Promise((success) => sendHttp({ url: `${demo.url}version.web`, success }));
  expect(reply).toEqual({ version: '24.09.1.0', availableVersion: '24.09.2.0' });
  expect(await demo.requests()).toMatchObject([{ method: 'GET', path: 'version.web' }]);
});
