/*
 * Exercises the certificate calls of `config` from the request for a certificate to the restart
 * that puts it to use. Each test starts an administration of its own and shapes the web service
 * through `demo`, by maintenance settings or by a fixed answer for one path. `answerOf` gives the
 * status followed by the results of a callback, `resultsOf` the results alone. The checks keep
 * coming back to `config.updatedProtocol`, which may change only once the web service has reported
 * success, because a restart works out the new address from it.
 */
import { expect, test } from 'vitest';
import { acceptAnyCertificate } from '../../../../test/browser/acceptAnyCertificate';
import { startAdministration } from '../../../../test/browser/administrator';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import * as KZWEB2 from '..';

const { ResponseStatus, urls } = KZWEB2;

test('a web service gets a certificate by itself, speaks HTTPS after its restart, and no longer once it is deleted', async () => {
  await acceptAnyCertificate();
  const { demo, service, config, logIn } = await startAdministration();
  await demo.setMaintenance({ restartTime: 50 });
  // Quick polling keeps the test short, while two confirmations still have to come in before the
  // restart counts as over.
  Object.assign(config, { restartPollingInterval: 20, restartPollingConfirmationsRequired: 2 });
  const askType = () => resultsOf((callback) => config.getSSLConfigType(callback));
  const [{ ports }] = await resultsOf<[KZWEB2.ServiceBasicConfiguration]>((callback) =>
    config.getBasicSettings(callback),
  );
  // A service object of its own, so that probing the HTTPS port doesn't depend on the address of
  // `service`, which a restart may move.
  const secure = new KZWEB2.Service(`https://127.0.0.1:${ports?.https}`);
  const speaksHttps = async () => {
    const [status] = await answerOf<[KZWEB2.ResponseStatus]>((callback) => secure.getServers(callback));
    return status.success;
  };
  expect(await askType()).toEqual(['none']);
  expect(await speaksHttps()).toBe(false);

  // The token ties the later status checks to this request. Passing undefined leaves `autoRenew`
  // to its default, which shows up as true further down.
  const [token] = await resultsOf<[string]>((callback) =>
    config.configureAcmeSSL(callback, 'gate.test', undefined, ['www.gate.test', 'cam.gate.test']),
  );
  const check = () => resultsOf((callback) => config.checkAcmeSSLStatus(callback, token));
  // The awaits in the array run one after the other, so these are two separate checks, and the one
  // below is the third.
  expect([await check(), await check()]).toEqual([
    [false, 'pending'],
    [false, 'pending'],
  ]);
  expect(config.updatedProtocol).toBeUndefined();
  expect(await check()).toEqual([true, 'success']);
  expect(config.updatedProtocol).toBe('https');
  expect(await askType()).toEqual(['acme']);
  const [acme] = await resultsOf<[KZWEB2.AcmeSSLConfig]>((callback) => config.getAcmeSSLConfig(callback));
  // The common name leads the list of domains, and the additional names follow in the order given.
  expect(acme).toMatchObject({
    enabled: true,
    basic: {
      commonName: 'gate.test',
      domains: ['gate.test', 'www.gate.test', 'cam.gate.test'],
      valid: true,
      expiration: expect.any(Date),
    },
    autoRenew: true,
  });

  // The certificate answers by HTTPS only after this restart. The last result is true because the
  // return was waited for and seen; without waiting it would be false.
  expect(await answerOf((callback) => config.restart(callback))).toEqual([
    new ResponseStatus(true),
    service,
    true,
  ]);
  expect(await speaksHttps()).toBe(true);

  // The restart has ended the log-in, and deleting needs a token again.
  await logIn();
  // The result true says that deletion takes a restart too, hence the second one before HTTPS is
  // probed again.
  expect(await resultsOf((callback) => config.deleteSSLConfig(callback))).toEqual([true]);
  expect(config.updatedProtocol).toBe('http');
  await resultsOf((callback) => config.restart(callback));
  expect(await speaksHttps()).toBe(false);
});

test('a request for a certificate that fails leaves everything as it was', async () => {
  const { demo, config } = await startAdministration();
  await demo.setMaintenance({ failsCertificates: true });
  const [token] = await resultsOf<[string]>((callback) => config.configureAcmeSSL(callback, 'gate.test'));
  const check = () => resultsOf((callback) => config.checkAcmeSSLStatus(callback, token));
  // Polls, because how many checks come back pending before the failure isn't fixed here.
  await expect.poll(check).toEqual([false, 'failed']);
  expect(config.updatedProtocol).toBeUndefined();
  // With HTTPS off there are no basic settings to read, so the second member is null.
  expect(await resultsOf((callback) => config.getExternalSSLConfig(callback))).toEqual([
    new KZWEB2.ExternalSSLConfig(false, null),
  ]);
});

test('optional settings of a certificate travel only when there are some', async () => {
  const { demo, config } = await startAdministration();
  // Fixed replies are enough here, since the test looks at what was sent. The second has no
  // `restart`, which is why `configureExtSSL` yields undefined below.
  await demo.answer(urls.serviceSSLAcmeConfig, { body: { success: true, token: 'T' } });
  await demo.answer(urls.serviceSSLExternalConfig, { body: { success: true } });
  await resultsOf((callback) => config.configureAcmeSSL(callback));
  expect(await resultsOf((callback) => config.configureExtSSL(callback, 'KEY', 'CERT'))).toEqual([undefined]);
  const sent = async (path: string) => (await demo.requests(path)).map(({ form }) => form);
  // `auth` comes first because `configCall` puts it before the other parameters. Domain, server,
  // key and additional names are missing altogether rather than sent empty.
  expect(await sent(urls.serviceSSLAcmeConfig)).toEqual([
    [
      ['auth', ''],
      ['autoRenew', 'true'],
    ],
  ]);
  expect(await sent(urls.serviceSSLExternalConfig)).toEqual([
    [
      ['auth', ''],
      ['privateKey', 'KEY'],
      ['certificate', 'CERT'],
    ],
  ]);
});

// The first case has no fixed answer, so the demo itself refuses the key. The second takes text
// and code from the body; the third has a body without either, which leaves the general text and
// code 0.
test.each([
  { answer: {}, errorText: 'The private key and the certificate could not be read, or differ.', code: 1 },
  { answer: { status: 400, body: { errorText: 'Expired', errorCode: 7 } }, errorText: 'Expired', code: 7 },
  { answer: { status: 500, body: 'Oops' }, errorText: 'An error occurred.', code: 0 },
])('a certificate is refused with the text $errorText and the code $code', async (given) => {
  const { demo, config } = await startAdministration();
  if (given.answer.status) await demo.answer(urls.serviceSSLExternalConfig, given.answer);
  expect(await answerOf((callback) => config.configureExtSSL(callback, 'KEY', 'CERT'))).toEqual([
    new ResponseStatus(false, given.errorText, given.code),
  ]);
  expect(config.updatedProtocol).toBeUndefined();
});
