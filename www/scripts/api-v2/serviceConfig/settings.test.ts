/*
 * Checks the settings of the web service itself against a demo: logging, basic data, updates,
 * external authentication, administrator account, log and factory defaults. Most tests read a
 * group of settings, change the object they got, send it and look at both the answer and the state
 * afterwards. Special replies are set with `demo.answer` and taken away with `demo.release`, after
 * which the demo behaves normally again.
 */
import { expect, test } from 'vitest';
import { startAdministration } from '../../../../test/browser/administrator';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import * as KZWEB2 from '..';

const { ResponseStatus, urls } = KZWEB2;

/**
 * A callback loose enough for all the getters and setters that are picked by name below.
 */
type Report = (status: KZWEB2.ResponseStatus, ...results: unknown[]) => void;

test.each([
  {
    group: 'LoggingSettings',
    change: { interval: 12, type: 'hours', count: 9, level: KZWEB2.serviceLoggingLevels.DEBUG },
    restart: false,
  },
  {
    group: 'BasicSettings',
    change: { name: 'Quay & Sons', url: 'https://quay.test', csrf: false, loginExpiration: 7, relay: true },
    restart: false,
  },
  { group: 'UpdateSettings', change: { url: 'http://mirror.test/list', timeout: 5 }, restart: false },
  {
    group: 'ExternalAuthSettings',
    change: { type: 'qdm', url: 'https://manager.test', user: 'kim' },
    restart: true,
  },
  {
    group: 'AdminSettings',
    change: { username: 'kim', accessLevel: 'localhostOnly', localhostRestriction: true },
    restart: false,
  },
] as const)('$group are kept by the web service', async ({ group, change, restart }) => {
  const { config } = await startAdministration();
  const read = async () => {
    const [settings] = await resultsOf<[object]>((callback: Report) => config[`get${group}`](callback));
    return settings;
  };
  // Changes are laid over the settings just read, so the values not named in the table are sent
  // back as they were.
  const settings = Object.assign(await read(), change);
  // Each setter wants its own type of settings, which a call by computed name cannot show the type
  // checker; `Reflect.apply` gets round that and keeps `config` as `this`.
  const answer = await answerOf((callback: Report) =>
    Reflect.apply(config[`set${group}`], config, [callback, settings]),
  );
  // The same object comes back. Among these groups, only external authentication asks for a
  // restart.
  expect(answer).toEqual([new ResponseStatus(true), restart, settings]);
  expect(await read()).toEqual(settings);
});

test('a new name and a new account hold at once, and a refused change leaves the password to the caller', async () => {
  const { demo, service, config, logIn } = await startAdministration();
  const settings = new KZWEB2.ServiceAdminConfiguration('kim', 'swordfish');
  const set = () =>
    answerOf<[KZWEB2.ResponseStatus]>((callback) => config.setAdminSettings(callback, settings));
  await demo.answer(urls.serviceConfigAdmin, { status: 500 });
  expect(await set()).toEqual([new ResponseStatus(false, 'An error occurred.')]);
  // After a failure the password must still be there, so that the caller can simply try again.
  expect(settings.password).toBe('swordfish');
  await demo.release(urls.serviceConfigAdmin);
  expect((await set())[0].success).toBe(true);
  // Once the service has accepted the password, it is wiped from the caller's object.
  expect(settings.password).toBe('');
  // Without arguments `logIn` uses the account of the start, which has just been replaced.
  await expect(logIn()).rejects.toThrow('Invalid user name or password');
  await logIn('kim', 'swordfish');

  expect((await set())[0].success).toBe(true); // without a password, it stays
  await logIn('kim', 'swordfish');

  const [basic] = await resultsOf<[KZWEB2.ServiceBasicConfiguration]>((callback) =>
    config.getBasicSettings(callback),
  );
  await resultsOf((callback) => config.setBasicSettings(callback, Object.assign(basic, { name: 'Quay' })));
  expect(await resultsOf((callback) => service.friendlyName(callback))).toEqual(['Quay']);
});

// Each case sets just one of the two fields, yet the request must carry both, because a service
// may know only one of them.
test.each([{ accessLevel: 'localhostOnly' }, { localhostRestriction: true }])(
  'web services of any age learn of the restriction that was set as %o',
  async (change) => {
    const { demo, config } = await startAdministration();
    const [settings] = await resultsOf<[KZWEB2.ServiceAdminConfiguration]>((callback) =>
      config.getAdminSettings(callback),
    );
    await resultsOf((callback) => config.setAdminSettings(callback, Object.assign(settings, change)));
    // The first request is the one that read the settings, so it is skipped.
    const [, sent] = await demo.requests(urls.serviceConfigAdmin);
    const form = { accessLevel: 'localhostOnly', localhostRestriction: 'true' };
    expect(Object.fromEntries(sent?.form ?? [])).toMatchObject(form);
  },
);

test('the log tells what happened, and no password or token', async () => {
  const { demo, config, logIn } = await startAdministration();
  // Provokes the refused request that the log is expected to mention below.
  await expect(logIn('kim', 'swordfish')).rejects.toThrow();
  const [log] = await resultsOf<[string]>((callback) => config.getLog(callback));
  expect(log).toContain('INFO The web service has started.');
  expect(log).toContain(`WARNING POST ${urls.serviceConfigToken} was refused`);
  const secrets = (await demo.secrets()).filter((secret) => secret !== 'service'); // a common word
  for (const secret of secrets) expect(log).not.toContain(secret);

  // The second argument limits the log to that many lines from its end.
  const [lastLine] = await resultsOf<[string]>((callback) => config.getLog(callback, 1));
  expect(lastLine.trim().split('\n')).toHaveLength(1);
  const download = await fetch(config.getLogDownloadUrl() ?? '');
  expect(await download.text()).toContain('The web service has started.');
});

test('ports that others have are refused, and a restart expects none of them', async () => {
  const { config } = await startAdministration();
  // A second demo keeps its port occupied while the test runs, which makes the conflict certain.
  const taken = Number(new URL((await startDemo()).url).port);
  const [settings] = await resultsOf<[KZWEB2.ServiceBasicConfiguration]>((callback) =>
    config.getBasicSettings(callback),
  );
  // Reading the basic settings has already marked these ports.
  const { updatedPorts } = config;
  expect(updatedPorts).toEqual(settings.ports);

  Object.assign(settings.ports ?? {}, { http: taken });
  const set = () => answerOf((callback) => config.setBasicSettings(callback, settings));
  // A port conflict is a failure that still delivers results: restart flag, settings and the list
  // of taken ports.
  expect(await set()).toEqual([new ResponseStatus(false, 'An error occurred.'), false, settings, [taken]]);
  // Identity is compared, as a refused change must not put other ports in place of the marked
  // ones.
  expect(config.updatedPorts).toBe(updatedPorts);

  // Without ports the client answers by itself, with nothing but the status.
  settings.ports = null;
  expect(await set()).toEqual([new ResponseStatus(false, 'An error occurred.')]);
});

test('factory defaults give the state of the start, and a refusal changes nothing', async () => {
  const { demo, config } = await startAdministration();
  const read = () => resultsOf((callback) => config.getUpdateSettings(callback));
  const restore = () => answerOf((callback) => config.restoreDefaults(callback));
  const atStart = await read();
  const settings = new KZWEB2.ServiceUpdateConfiguration('http://mirror.test', 1);
  await resultsOf((callback) => config.setUpdateSettings(callback, settings));

  // The first refusal has only a text. The second also names a restart and a taken port, which
  // must then reach the callback as well.
  for (const [answer, ...outcome] of [
    [{ body: { success: false, errorText: 'Locked' } }, new ResponseStatus(false, 'Locked')],
    [
      { status: 409, body: { success: false, restart: true, conflicts: [80] } },
      new ResponseStatus(false, 'An error occured.'),
      true,
      [80],
    ],
  ] as const) {
    await demo.answer(urls.serviceRestoreDefaults, answer);
    expect(await restore()).toEqual(expect.arrayContaining(outcome));
    // The protocol is set only by a successful restoration, so it must still be missing after each
    // refusal.
    expect(config.updatedProtocol).toBeUndefined();
  }

  await demo.release(urls.serviceRestoreDefaults);
  expect(await restore()).toEqual([new ResponseStatus(true), true]);
  expect(config.updatedProtocol).toBe('http');
  expect(await read()).toEqual(atStart);
});

test('older and sparse replies are completed', async () => {
  const { demo, config } = await startAdministration();
  // The port 0 and the missing ones are replaced by defaults, giving 80, 443 and 8083, while the
  // 9000 that was sent is kept.
  await demo.answer(urls.serviceConfigBasic, { body: { ports: { http: 0, ws: 9000 } } });
  expect(await resultsOf((callback) => config.getBasicSettings(callback))).toEqual([
    new KZWEB2.ServiceBasicConfiguration('', '', new KZWEB2.ServicePortsConfiguration(80, 443, 9000, 8083)),
  ]);
  // Only the older flag is sent here; the access level has to be derived from it.
  await demo.answer(urls.serviceConfigAdmin, { body: { username: 'kim', localhostRestriction: true } });
  const [admin] = await resultsOf((callback) => config.getAdminSettings(callback));
  expect(admin).toMatchObject({ accessLevel: 'localhostOnly', localhostRestriction: true });
  // With the type `none`, an address left over in the reply is dropped.
  await demo.answer(urls.serviceConfigExternalAuth, { body: { type: 'none', url: 'https://old.test' } });
  expect(await resultsOf((callback) => config.getExternalAuthSettings(callback))).toEqual([
    new KZWEB2.ServiceExternalAuthConfiguration(),
  ]);
});
