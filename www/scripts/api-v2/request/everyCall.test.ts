import { afterEach, describe, expect, test } from 'vitest';
import type { Answer } from '../../../../demo/steering';
import { answerOf } from '../../../../test/browser/answerOf';
import { createCalls } from '../../../../test/browser/clientLibraryCalls';
import { startDemo } from '../../../../test/browser/demo';
import * as KZWEB2 from '..';

const { config, urls } = KZWEB2;

const members = `
  addresses archiveTargets association audio audioInfo auth bookmark bookmarks camera Cameras capabilities case cases
  connectivity data devices deviceTypes event events filenames Folders folders formats formatTypes group groups info
  ini internalIp ip isValid key keywords list log map maps masks name plugins Presets processes profile profiles
  pushNotifications remoteServers replacements rules serial servers sessionId ssl sslConfig status statuses stored
  systemName targets token tours trigger triggeredEvents Triggers type uart update_info users version videoInfo Views`;

/** What the calls read, each of a type that it never has. */
const misfits = Object.fromEntries(members.match(/\w+/g)?.map((member) => [member, 5]) ?? []);

/** What may come back. Nobody reads the answer to a log-out, so any will do. */
const replies: { reply: string; answer: Answer; outcome?: unknown; logout?: string }[] = [
  { reply: 'a page', answer: { body: '<html><body>Log in</body></html>' }, logout: 'success' },
  { reply: 'nothing', answer: { body: '' }, logout: 'success' },
  { reply: 'JSON that is cut off', answer: { body: '{"success":true,"list":[{"id":1' }, logout: 'success' },
  { reply: 'null', answer: { body: null }, logout: 'success' },
  { reply: 'a list', answer: { body: [{ id: 1 }] }, logout: 'success' },
  { reply: 'a refusal', answer: { body: { success: false, errorText: 'Ended' } }, logout: 'success' },
  { reply: 'a refusal without a text', answer: { body: { success: false } }, logout: 'success' },
  { reply: 'misfits', answer: { body: { success: true, ...misfits } }, outcome: expect.any(String) },
  { reply: 'status 403', answer: { status: 403, body: { success: false, errorText: 'Ended' } } },
  { reply: 'status 500', answer: { status: 500, body: '<html>Error</html>' } },
  { reply: 'a dropped connection', answer: { fault: 'drop' } },
  { reply: 'silence', answer: { fault: 'silence' } },
];

/** The version is known there. The others go as forms, whose reply is lost. */
const alwaysSuccessfulOnScriptRoad = [
  'Service.version',
  'Service.versionAtOnce',
  'Camera.setName',
  'Camera.deleteDigitalPtzCamera',
  'CameraConfig.setOsdInfo',
  'SystemConfig.setSystemName',
  'SystemConfig.enableSystemUtf8',
];

/** These have a secret, and so leave only once the version is told anew. */
const successfulWithVersion = [
  'Service.confirmVersion',
  'Camera.overrideRVW',
  'ServerConfig.addDevice',
  'ServiceConfig.restart',
];

const succeed = (names: string[]) => Object.fromEntries(names.map((name) => [name, ['success']]));

const usualConfig = { ...config };
afterEach(() => Object.assign(config, usualConfig));

async function startService(road: 'ordinary' | 'script') {
  const demo = await startDemo({ version: road === 'script' ? '7.5.0.0' : '24.09.1.0' });
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = road === 'ordinary';
  if (road === 'script') await answerOf((callback) => service.version(callback));
  return { demo, service };
}

describe.each(['ordinary', 'script'] as const)('by %s requests', (road) => {
  test.each(replies)('$reply answers every call, once', async (given) => {
    const { answer, outcome = 'failure', logout = outcome } = given;
    const { demo, service } = await startService(road);
    if (answer.fault === 'silence')
      Object.assign(config, { requestTimeout: 100, openingTimeout: 100, jsonpRequestTimeout: 100 });
    await demo.answer('*', answer);
    const tellsVersion = road === 'script' && answer.fault !== 'silence';
    if (tellsVersion) await demo.answer(urls.version, { body: { version: '7.5.0.0' } });

    const calls = createCalls(service).map((call) => ({ ...call, answers: [] as string[] }));
    for (const { send, answers } of calls) {
      send(({ success }) => answers.push(success ? 'success' : 'failure'));
    }
    const unanswered = () => calls.filter(({ answers }) => answers.length === 0);
    await expect.poll(unanswered).toEqual([]);
    await demo.requests(); // a second answer would be there by now

    const exceptions = {
      'Server.logout': [logout],
      'Server.endSession': [logout],
      'ThumbnailSearch.logout': [logout],
      'Search.logout': [logout],
      'Metadata.logout': [logout],
      ...(road === 'script' && succeed(alwaysSuccessfulOnScriptRoad)),
      ...(tellsVersion && succeed(successfulWithVersion)),
    };
    expect(Object.fromEntries(calls.map(({ name, answers }) => [name, answers]))).toEqual({
      ...Object.fromEntries(calls.map(({ name }) => [name, [outcome]])),
      ...exceptions,
    });
  });
});
