import { expect, test } from 'vitest';
import { startAdministration } from '../../../../test/browser/administrator';
import { answerOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import * as KZWEB2 from '..';

const { ResponseStatus, urls } = KZWEB2;

const authorize = (config: KZWEB2.ServiceConfig, password = 'service') =>
  answerOf((callback) => config.getAuthorization(callback, 'admin', password));

async function startConfig(administrationTokenIn?: 'header' | 'body') {
  const demo = await startDemo({ administrationTokenIn });
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = true;
  return { demo, service, config: service.config };
}

test('without a log-in, operations answer before they return, and ask nobody', async () => {
  const { demo, config } = await startConfig();
  const answers: unknown[] = [];
  const note = (...answer: unknown[]) => answers.push(answer);
  config.getServers(note);
  config.status.getServerStatus(note);
  config.importWfx(note, document.createElement('input'));
  config.destroyAuthorization(note);
  expect(answers).toEqual([
    [new ResponseStatus(false, 'No authorization.')],
    [new ResponseStatus(false, 'No authorization.')],
    [new ResponseStatus(false, 'No authorization.')],
    [new ResponseStatus(false, 'No authorization to destroy.')],
  ]);
  expect(config.getLogDownloadUrl()).toBeNull();
  expect(await demo.requests()).toEqual([]);
});

test.each([
  { told: 'the header and the body', place: undefined, isSecure: true },
  { told: 'the header', place: 'header', isSecure: true },
  { told: 'the body', place: 'body', isSecure: false },
] as const)(
  'a token that came in $told travels back by header: $isSecure, and no more after the log-out',
  async (given) => {
    const { demo, config } = await startConfig(given.place);
    expect(await authorize(config)).toEqual([new ResponseStatus(true), config]);
    const token = config.authToken;
    expect(config.secureAuthTokenMethod).toBe(given.isSecure);

    const [status] = await answerOf((callback) => config.getServers(callback));
    expect(status.success).toBe(true);
    const [request] = await demo.requests(urls.serviceConfigServers);
    expect(request?.query).toEqual([['auth', given.isSecure ? '' : token]]);
    expect(request?.headers['x-service-authorization']).toBe(given.isSecure ? `Bearer ${token}` : undefined);
    expect(config.getLogDownloadUrl()).toBe(
      `${demo.url}${urls.serviceConfigLoggingFile}?format=text&download=true&auth=${token}`,
    );

    expect(await answerOf((callback) => config.destroyAuthorization(callback))).toEqual([
      new ResponseStatus(true),
      config,
    ]);
    expect(config.authToken).toBeNull();
    await answerOf((callback) => config.service.getHealth(callback));
    const [health] = await demo.requests(urls.health);
    expect(health?.headers).not.toHaveProperty('x-service-authorization');
    expect(health?.query).toEqual([]);
  },
);

test.each([
  { answer: { body: { success: false, errorText: 'Locked' } }, errorText: 'Locked' },
  { answer: { body: { success: true } }, errorText: 'An error occurred.' },
  { answer: { status: 500 }, errorText: 'An error occurred.' },
])('a log-in that is answered by $answer leaves the earlier one alone', async ({ answer, errorText }) => {
  const { demo, config } = await startAdministration();
  const { authToken, secureAuthTokenMethod } = config;
  await demo.answer(urls.serviceConfigToken, answer);
  expect(await authorize(config)).toEqual([new ResponseStatus(false, errorText)]);
  expect(config).toMatchObject({ authToken, secureAuthTokenMethod });
});

test('a log-out that is answered late leaves a newer log-in alone', async () => {
  const { demo, config } = await startAdministration();
  await demo.hold({ path: urls.serviceConfigToken, method: 'DELETE' });
  const loggedOut = answerOf((callback) => config.destroyAuthorization(callback));
  await expect.poll(() => demo.requests(urls.serviceConfigToken)).toHaveLength(2);
  await authorize(config);
  const { authToken } = config;
  await demo.release(urls.serviceConfigToken);
  await loggedOut;
  expect(config.authToken).toBe(authToken);
});

test('behind the Tessaly log-in, that to the administration suffices', async () => {
  const demo = await startDemo({ serviceLogin: 'qdm' });
  const { config } = Object.assign(new KZWEB2.Service(demo.url), { ignoreXss: true });
  const isHealthTold = async () =>
    (await answerOf((callback) => config.service.getHealth(callback)))[0].success;
  expect(await isHealthTold()).toBe(false);
  await authorize(config);
  expect(await isHealthTold()).toBe(true);
  const [status] = await answerOf((callback) => config.getDiscoveredServers(callback));
  expect(status).toEqual(new ResponseStatus(true));
  await demo.endSessions();
  const [refused] = await answerOf((callback) => config.getDiscoveredServers(callback));
  expect(refused.errorText).toBe('Not permitted');
});
