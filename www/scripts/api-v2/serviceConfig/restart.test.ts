/*
 * Checks where a web service is looked for after a restart, first as a plain calculation on
 * addresses and then with a web service that really moves. The later tests also cover what a
 * restart does to log-ins, and what the callback hears if nobody waits or the web service stays
 * away. They depend on order: settings must be stored before the restart, and a new log-in must
 * follow it.
 */
import { expect, test } from 'vitest';
import { startAdministration } from '../../../../test/browser/administrator';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import * as KZWEB2 from '..';
import { addressAfterRestart } from './addressAfterRestart';

const { ResponseStatus } = KZWEB2;

const ports = new KZWEB2.ServicePortsConfiguration(8080, 8443);
/**
 * Stands for the default ports. A URL drops the default port of its scheme, which is why the
 * addresses expected for these have none.
 */
const usualPorts = new KZWEB2.ServicePortsConfiguration();

// Without new ports only the scheme is replaced, so the first address stays as written, without a
// slash at its end. With new ports the address is parsed: `gate.test:81` gets a scheme, and 81
// gives way to 8080. A new certificate alone leaves an HTTP address on 8080; only with HTTP
// disabled does it move to HTTPS and 8443. An empty address takes host and scheme from the page.
test.each([
  { address: 'http://gate.test:81', to: 'http://gate.test:81' },
  { address: 'http://gate.test:81', updatedPorts: usualPorts, to: 'http://gate.test/' },
  { address: 'gate.test:81', updatedPorts: ports, to: 'http://gate.test:8080/' },
  { address: 'http://gate.test/video/', updatedPorts: ports, to: 'http://gate.test:8080/video/' },
  { address: 'https://gate.test/', updatedPorts: ports, to: 'https://gate.test:8443/' },
  {
    address: 'http://gate.test/',
    updatedPorts: ports,
    updatedProtocol: 'https',
    to: 'http://gate.test:8080/',
  },
  {
    address: 'http://gate.test/',
    updatedPorts: { ...ports, httpPolicy: 'disabled' },
    updatedProtocol: 'https',
    to: 'https://gate.test:8443/',
  },
  { address: 'https://gate.test:444/', updatedProtocol: 'http', to: 'http://gate.test:444/' },
  {
    address: 'https://gate.test:444/',
    updatedPorts: usualPorts,
    updatedProtocol: 'http',
    to: 'http://gate.test/',
  },
  { address: '', updatedProtocol: 'http', to: '' },
  { address: '', updatedPorts: ports, to: 'https://page.test:8443/' },
  { address: '', updatedPorts: ports, updatedProtocol: 'http', to: 'http://page.test:8080/' },
] as const)('a restart moves "$address" to "$to"', ({ address, to, ...changes }) => {
  // The defaults stand for a configuration without changes, and the members of a case override
  // them.
  const config = { updatedPorts: null, updatedProtocol: undefined, ...changes };
  expect(addressAfterRestart(address, config, { protocol: 'https:', hostname: 'page.test' })).toBe(to);
});

test('a restart ends all log-ins, and is over when the web service answers at its new port', async () => {
  const { demo, service, config, logIn } = await startAdministration();
  await demo.setMaintenance({ restartTime: 50 });
  Object.assign(config, { restartPollingInterval: 20, restartPollingConfirmationsRequired: 2 });
  // Opening an address and closing it again yields a port that is free for the web service to move
  // to.
  const free = await demo.openAddress();
  await demo.closeAddress(free);
  const [settings] = await resultsOf<[KZWEB2.ServiceBasicConfiguration]>((callback) =>
    config.getBasicSettings(callback),
  );
  expect(settings.ports?.http).toBe(Number(new URL(demo.url).port));

  Object.assign(settings.ports ?? {}, { http: Number(new URL(free).port) });
  expect(await answerOf((callback) => config.setBasicSettings(callback, settings))).toEqual([
    new ResponseStatus(true),
    true,
    settings,
  ]);
  // Stored before the restart and read again after it, to show that the settings outlast it
  // although the log-ins don't.
  const login = new KZWEB2.ServiceExternalAuthConfiguration('qdm', { url: 'https://manager.test' });
  await resultsOf((callback) => config.setExternalAuthSettings(callback, login));
  Object.assign(settings.ports ?? {}, { http: 1 }); // never sent, so it doesn't count
  expect(await answerOf((callback) => config.restart(callback))).toEqual([
    new ResponseStatus(true),
    service,
    true,
  ]);

  // The service object has been moved along, so the following requests reach the new port without
  // further help.
  expect(service.url()).toBe(free);
  // Refused because the old token ended with the restart. Asking for the type of log-in below
  // works without one.
  const [refused] = await answerOf<[KZWEB2.ResponseStatus]>((callback) => config.getBasicSettings(callback));
  expect(refused.success).toBe(false);
  expect(await resultsOf((callback) => service.auth.getType(callback))).toEqual([
    'qdm',
    { url: 'https://manager.test' },
  ]);
  await logIn();
  const [log] = await resultsOf<[string]>((callback) => config.getLog(callback));
  expect(log).toContain('has started in version');
});

test.each([
  { given: 'nobody waits for', confirm: false, errorText: undefined },
  {
    given: 'never ends',
    confirm: true,
    errorText: 'An error occurred when restarting the web service.',
  },
])('a restart that $given is reported all the same', async ({ confirm, errorText }) => {
  const { demo, service, config } = await startAdministration();
  await demo.setMaintenance({ staysAway: true });
  // Two retries at the shortest interval let the wait give up quickly, since the web service never
  // comes back.
  Object.assign(config, { restartPollingInterval: 1, restartPollingMaxRetries: 2 });
  // Without waiting, the restart counts as successful but unconfirmed: the service is handed over
  // with false. After a wait in vain the status fails, and there is no service.
  expect(await answerOf((callback) => config.restart(callback, confirm))).toEqual([
    new ResponseStatus(!errorText, errorText),
    errorText ? undefined : service,
    false,
  ]);
});
