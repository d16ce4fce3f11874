import { expect, onTestFinished, test, vi } from 'vitest';
import { startDemo } from '../../../../../test/browser/demo';
import { OemContent } from '../../libs/OemContent';
import SettingsStore from '../SettingsStore';
import { canSendStats, sendUsageStats } from './app';
import { stateContainer } from './index';
import { setEnableUsageStats } from './settings';

test('a report of use is sent only when the user allows it, and not twice a day', async () => {
  const demo = await startDemo({ anyOrigin: true });
  const { statistics } = OemContent;
  onTestFinished(() => {
    vi.restoreAllMocks();
    vi.unstubAllEnvs();
    OemContent.statistics = statistics;
  });
  OemContent.statistics = `${demo.url}statistics`;
  await demo.answer('statistics', { status: 204 });
  const isDue = () => canSendStats(stateContainer.getState());
  const answer = (isAllowed: boolean) => stateContainer.dispatch(setEnableUsageStats(isAllowed));

  answer(true);
  expect(isDue(), 'in a development build').toBe(false);
  vi.stubEnv('DEV', false);
  answer(false);
  expect(isDue()).toBe(false);
  answer(true);
  expect(isDue()).toBe(true);
  const request = vi.spyOn(window, 'fetch');
  const sent = stateContainer.dispatch(sendUsageStats());
  expect(isDue()).toBe(false);
  await sent;
  expect(await demo.requests('statistics')).toMatchObject([{ method: 'POST' }]);
  const body = String(request.mock.calls[0]?.[1]?.body);
  expect(JSON.parse(body)).toEqual({ settings: SettingsStore.getUsageStats(), services: [], servers: [] });
});
