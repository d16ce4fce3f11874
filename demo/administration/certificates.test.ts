import { X509Certificate } from 'node:crypto';
import { connect } from 'node:tls';
import { expect, test } from 'vitest';
import { createCertificate } from '../certificate';
import { startService } from '../testing/startService';

/** Tells the certificate that a server shows from all others. */
const fingerprintAt = (port: number) =>
  new Promise<string>((resolve, reject) => {
    const socket = connect({ host: '127.0.0.1', port, rejectUnauthorized: false }, () => {
      resolve(socket.getPeerCertificate().fingerprint256);
      socket.destroy();
    });
    socket.once('error', reject);
  });

test('with plain HTTP disabled, a restart leaves HTTPS alone, with the certificate that was imported', async () => {
  const { service, get, post } = await startService();
  service.setMaintenance({ restartTime: 1 });
  const { body } = await post('serviceConfigToken', { u: 'admin', p: 'service' });
  const { auth } = body as { auth: string };
  const basic = (await get('serviceConfigBasic', { auth })).body as { ports: Record<string, number> };
  const { key, cert } = createCertificate('gate.test');
  const [privateKey, certificate] = [key, cert].map((text) => Buffer.from(text).toString('base64'));
  const settings = { auth, ...basic, ...basic.ports, ports: '', httpPolicy: 'disabled' };
  expect((await post('serviceConfigBasic', settings)).body).toEqual({ success: true, restart: true });
  expect(
    (
      await post('serviceSSLExternalConfig', {
        auth,
        privateKey: `${privateKey}`,
        certificate: `${certificate}`,
      })
    ).body,
  ).toEqual({ success: true, restart: true });
  expect((await get('serviceSSLExternalConfig', { auth })).body).toMatchObject({
    sslConfig: { enabled: true, commonName: 'gate.test', domains: ['gate.test'], valid: true },
  });

  const plainAddress = service.url;
  await post('service', { auth, action: 'restart' });
  await expect.poll(() => service.url).toBe(`https://127.0.0.1:${basic.ports.https}/`);
  await expect(fetch(plainAddress)).rejects.toThrow();
  const { fingerprint256 } = new X509Certificate(cert);
  await expect.poll(() => fingerprintAt(Number(basic.ports.https))).toBe(fingerprint256);
});
