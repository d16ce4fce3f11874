import { expect, onTestFinished, test } from 'vitest';
import { type Demo, startDemo } from '../../../../test/browser/demo';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { nextAction } from '../../../../test/browser/nextAction';
import { auth, serverDefaults } from '../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../test/browser/startApplication';
import { findSecrets } from '../../../../test/findSecrets';
import { urls } from '../../api-v2/head/urls';
import SearchActions from '../actions/SearchActions';
import CameraStore from '../stores/CameraStore';
import StartupStore from '../stores/StartupStore';
import { startSearch } from '../utils/search/startSearch';
import { Logger, LogLevel } from './Logger';

const HOUR = 3_600_000;
const wrong = { password: 'my "other" passwörd' };

/** On a busy machine, the video of four cameras would hold up all that is fetched beside it. */
const oneCamera = { name: '1x1', size: 1, items: [{ index: 0, serverKey: 'web1/7/', item: 1, type: 1 }] };

/** Where these are refused, a start goes no further. */
const FIRST_PATHS: readonly string[] = [
  urls.version,
  urls.addresses,
  urls.auth,
  urls.resourceKey,
  urls.getServerList,
  urls.login,
];

/** Logs all that the running test does, and forgets what others have done. */
async function logEverything() {
  const level = Logger.getLevel();
  onTestFinished(() => Logger.setLevel(level));
  Logger.setLevel(LogLevel.DEBUG);
  await Logger.reset();
}

async function search() {
  const ended = nextAction(SearchActions.searchRetrieved, SearchActions.searchFailed);
  const end = new Date(Date.now() - HOUR);
  startSearch({ items: CameraStore.getCameras(), start: new Date(end.getTime() - 3 * HOUR), end });
  return (await ended).payload;
}

/** Refuses whatever has been asked so far, and repeats all sessions, tokens and keys to everybody. */
async function refuseCarelessly(demo: Demo) {
  const keys = (await demo.secrets()).filter((secret) => /^[\da-f-]{16,}$/.test(secret));
  const errorText = `No session ${keys.join()}\n${keys.map((key) => `Authorization: Bearer ${key}`).join('\n')}`;
  const paths = new Set((await demo.requests()).map(({ path }) => path));
  for (const path of paths) {
    if (!FIRST_PATHS.includes(path)) await demo.answer(path, { body: { success: false, errorText } });
  }
}

test('no secret stands in the log, whoever logs in, watches or searches, and whoever is refused', async () => {
  await logEverything();
  startFakePhone();
  const demo = await startDemo({
    recorders: ['fieldStation'],
    serviceLogin: 'qdm',
    longSessionIds: true,
    repeatsSessions: true,
  });
  const url = demo.url.replace('127.0.0.1', location.hostname); // else the cloud's cookie would be a third party's
  const application = await startApplication({
    ...withServices(
      { url, name: 'Right', auth, serverDefaults },
      { url, name: 'Refused', auth: { ...auth, ...wrong } },
      { url, name: 'Refused by the recorder', auth, serverDefaults: { ...serverDefaults, ...wrong } },
    ),
    panels: { current: oneCamera },
  });
  await expect.poll(demo.openStreams).toBeGreaterThan(0);
  await expect.poll(() => CameraStore.getCameras()[0]?.children).toHaveLength(1); // the copy in the cloud
  expect(await search()).toMatchObject({ nvrHasResults: true, cloudHasResults: true });

  await demo.endSessions();
  await search();
  await refuseCarelessly(demo);
  await search();
  await application.restart();
  await expect.poll(StartupStore.getCompletedServers).toHaveLength(1);

  const text = String(await Logger.getRecords());
  expect(text).toContain('Authorization: Bearer ...');
  expect(findSecrets(text, await demo.secrets())).toEqual([]);
});
