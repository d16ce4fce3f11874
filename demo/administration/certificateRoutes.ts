/*
 * Connects requests about the certificate to the certificates of the configuration. Importing or
 * deleting one is answered at once with the need for a restart. Requesting one takes two steps:
 * the first reply carries a token, and the client asks for the status with it until that reports
 * success, which is when a restart is called for.
 */
import { acmeSSLRequestStatus, sslConfigType } from '../../www/scripts/api-v2/head/serviceConfigTypes';
import { byMethod, type RouteTable, succeed } from '../http';
import { Refusal } from '../Refusal';
import type { Site } from '../Site';

/** The certificate of the web service, in either of its kinds. It holds from the next restart on. */
export const certificateRoutes = ({ configuration }: Site): RouteTable => ({
  serviceSSLConfigType: byMethod({
    GET: () => succeed({ type: configuration.certificates.type }),
    DELETE: () => {
      configuration.certificates.delete();
      return succeed({ restart: true });
    },
  }),

  serviceSSLExternalConfig: byMethod({
    GET: () => succeed(configuration.certificates.describe(sslConfigType.external)),
    POST: ({ data }) => {
      // Parameters that are absent turn from null into undefined, because only then do the
      // defaults for key and certificate apply. The chain has no default and may stay undefined.
      const [key = '', certificate = '', chain] = ['privateKey', 'certificate', 'chain'].map(
        (name) => data.get(name) ?? undefined,
      );
      configuration.certificates.import(key, certificate, chain);
      return succeed({ restart: true });
    },
  }),

  serviceSSLAcmeConfig: byMethod({
    GET: () => succeed(configuration.certificates.describe(sslConfigType.acme)),
    POST: ({ data }) => {
      const domain = data.get('domain') ?? hostIn(configuration.settings.basic.url);
      if (!domain) throw new Refusal('A certificate needs a domain.', 200, 3);
      const token = configuration.certificates.request({
        domains: [domain, ...data.getAll('sans')],
        autoRenew: data.get('autoRenew') === 'true',
        acmeServer: data.get('acmeServer') ?? 'https://acme.example.test/directory',
      });
      return succeed({ token });
    },
  }),

  serviceSSLAcmeStatus: ({ data }) => {
    const status = configuration.certificates.check(data.get('token') ?? '');
    return succeed({ status, restart: status === acmeSSLRequestStatus.success });
  },
});

/** The external address may have been set with a scheme and a port, or without. */
const hostIn = (address: string): string | undefined => /^(?:https?:\/\/)?([^/:]+)/i.exec(address)?.[1];
