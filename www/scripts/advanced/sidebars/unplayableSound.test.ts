/*
 * Checks when the dialog about missing sound opens: not for the formats a service answers with,
 * but for those published on the bus, until the user declines it.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { startDemo } from '../../../../test/browser/demo';
import { Service } from '../../api-v2/Service';
import { record } from '../address/testing/record';
import { publish } from '../core/bus';
import { AudioController } from './AudioController';

new AudioController();

const notice = page.getByRole('dialog', { name: 'Sound' });

test('a web service without sound for browsers is no news, but what a host page announces is', async () => {
  const demo = await startDemo({ audioFormats: ['raw', 'flac'], anyOrigin: true });
  const seen = record('supportedAudioFormatsRetrieved');
  publish('setStateControllerService', new Service(demo.url));
  await expect.poll(() => demo.requests('audio.web')).toHaveLength(1);
  await expect.poll(async () => (await demo.requests('audio.web'))[0]?.endedAt).toBeDefined();

  publish('supportedAudioFormatsRetrieved', ['flac']);
  // The one event is that published just above, so the service's own answer has brought none.
  expect(seen).toHaveLength(1);
  await notice.getByRole('button', { name: 'OK' }).click();
  expect(notice.query()).toBeNull();

  // The box was left unticked before, so the dialog opens again; ticked now, it leaves a cookie
  // that keeps the next announcement silent.
  publish('supportedAudioFormatsRetrieved', []);
  await notice.getByRole('checkbox').click();
  await notice.getByRole('button', { name: 'OK' }).click();
  publish('supportedAudioFormatsRetrieved', []);
  expect(notice.query()).toBeNull();
});
