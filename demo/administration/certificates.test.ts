/*
 * Runs the whole way of an imported certificate against a started service, once for each policy on
 * plain HTTP. It logs in, saves the policy, imports the certificate, restarts, and then checks
 * both what the secure port shows and how the plain address answers. The order matters, because
 * policy and certificate take effect with the restart.
 */
import { X509Certificate } from 'node:crypto';
import { connect } from 'node:tls';
import { expect, test } from 'vitest';
import { createCertificate } from '../certificate';
import { startService } from '../testing/startService';

/** Tells the certificate that a server shows from all others. */
const fingerprintAt = (port: number) =>
  new Promise<string>((resolve, reject) => {
    // Verification is off because a certificate that no known authority vouches for would
    // otherwise end in an error before its fingerprint could be read.
    const socket = connect({ host: '127.0.0.1', port, rejectUnauthorized: false }, () => {
      resolve(socket.getPeerCertificate().fingerprint256);
      socket.destroy();
    });
    socket.once('error', reject);
  });

// An undefined reply stands for a connection that fails, not for a status.
test.each([
  { httpPolicy: 'none', plainReply: 200 },
  { httpPolicy: 'redirect', plainReply: 307 },
  { httpPolicy: 'disabled', plainReply: undefined },
])(
  'with the policy $httpPolicy, an imported certificate is shown from the next restart on',
  async (given) => {
    const { service, get, post } = await startService();
    service.setMaintenance({ restartTime: 1 });
    const { auth } = (await post('serviceConfigToken', { u: 'admin', p: 'service' })).body as {
      auth: string;
    };
    const basic = (await get('serviceConfigBasic', { auth })).body as { ports: Record<string, number> };
    // The ports are spread out as single parameters and their nested object is blanked. The policy
    // comes last so that it wins over one already contained in the settings.
    const settings = { auth, ...basic, ...basic.ports, ports: '', httpPolicy: given.httpPolicy };
    expect((await post('serviceConfigBasic', settings)).body).toMatchObject({ success: true });

    const { key, cert } = createCertificate('gate.test');
    const toBase64 = (text: string) => Buffer.from(text).toString('base64');
    const files = { auth, privateKey: toBase64(key), certificate: toBase64(cert) };
    expect((await post('serviceSSLExternalConfig', files)).body).toEqual({ success: true, restart: true });
    expect((await get('serviceSSLExternalConfig', { auth })).body).toMatchObject({
      sslConfig: { enabled: true, commonName: 'gate.test', domains: ['gate.test'], valid: true },
    });

    // Kept from before the restart, since the service may give another address afterwards.
    const plainAddress = service.url;
    await post('service', { auth, action: 'restart' });
    const { fingerprint256 } = new X509Certificate(cert);
    // The restart goes on after its reply, so the port is asked repeatedly until it shows the new
    // certificate.
    await expect.poll(() => fingerprintAt(Number(basic.ports.https))).toBe(fingerprint256);
    // Without manual handling, fetch would follow the redirect and the 307 would never be seen.
    const askPlainly = () => fetch(`${plainAddress}version.web`, { redirect: 'manual' });
    const reply = await askPlainly().catch(() => undefined);
    expect(reply?.status).toBe(given.plainReply);
  },
);
