import { createPrivateKey, X509Certificate } from 'node:crypto';
import { acmeSSLRequestStatus, sslConfigType } from '../../www/scripts/api-v2/head/serviceConfigTypes';
import { type Certificate, createCertificate } from '../certificate';
import { toUtcText } from '../dates';
import { Refusal } from '../Refusal';
import type { Secrets } from '../Secrets';
import type { Maintenance } from '../steering';

const { pending, success, failed } = acmeSSLRequestStatus;

/** How often somebody has to ask until a request for a certificate is decided. */
const PENDING_ANSWERS = 2;

type Chosen = {
  /** One of `sslConfigType`. */
  type: string;
  certificate: Certificate;
  /** The common name first. */
  domains: readonly string[];
  autoRenew?: boolean;
  acmeServer?: string;
};

type AcmeWish = { domains: readonly string[]; autoRenew: boolean; acmeServer?: string };

type AcmeRequest = AcmeWish & { answers: number; status: string };

/** The certificate with which a web service speaks HTTPS from its next restart on, if any. */
export class Certificates {
  #chosen: Chosen | undefined;
  readonly #requests = new Map<string, AcmeRequest>();

  /** @param isSecure whether it speaks HTTPS from the start */
  constructor(
    private readonly secrets: Secrets,
    private readonly maintenance: Maintenance,
    isSecure: boolean,
  ) {
    if (!isSecure) return;
    const certificate = createCertificate();
    this.#chosen = { type: sslConfigType.external, certificate, domains: namesIn(certificate) };
  }

  get current(): Certificate | undefined {
    return this.#chosen?.certificate;
  }

  get type(): string {
    return this.#chosen?.type ?? sslConfigType.none;
  }

  /** What clients hear of a certificate of this type. */
  describe(type: string) {
    if (this.#chosen?.type !== type) return { sslConfig: { enabled: false } };
    const { certificate, domains, autoRenew, acmeServer } = this.#chosen;
    const { validTo } = new X509Certificate(certificate.cert);
    const [valid, expires] = [new Date(validTo) > new Date(), toUtcText(new Date(validTo))];
    return {
      sslConfig: { enabled: true, commonName: domains[0], domains, valid, expires },
      autoRenew,
      acmeServer,
    };
  }

  /** @param key like the others, the base64 text of a PEM file */
  import(key: string, certificate: string, chain = ''): void {
    const [keyText, ...texts] = [key, certificate, chain].map((text) => `${Buffer.from(text, 'base64')}`);
    const imported = { key: keyText ?? '', cert: texts.join('\n') };
    if (!fitTogether(imported)) {
      throw new Refusal('The private key and the certificate could not be read, or differ.', 200, 1);
    }
    this.#chosen = { type: sslConfigType.external, certificate: imported, domains: namesIn(imported) };
  }

  /** Begins to get a certificate, and gives the token by which others may ask how far that is. */
  request(wish: AcmeWish): string {
    const token = this.secrets.create(8);
    this.#requests.set(token, { ...wish, answers: 0, status: pending });
    return token;
  }

  check(token: string): string {
    const request = this.#requests.get(token);
    if (!request) throw new Refusal('There is no such request.', 200, 2);
    request.answers += 1;
    if (request.status === pending && request.answers > PENDING_ANSWERS) this.#decide(request);
    return request.status;
  }

  delete(): void {
    this.#chosen = undefined;
  }

  #decide(request: AcmeRequest): void {
    request.status = this.maintenance.failsCertificates ? failed : success;
    if (request.status === failed) return;
    const { domains, autoRenew, acmeServer } = request;
    const certificate = createCertificate(domains[0]);
    this.#chosen = { type: sslConfigType.acme, certificate, domains, autoRenew, acmeServer };
  }
}

function fitTogether({ key, cert }: Certificate): boolean {
  try {
    return new X509Certificate(cert).checkPrivateKey(createPrivateKey(key));
  } catch {
    return false;
  }
}

function namesIn({ cert }: Certificate): string[] {
  const { subject, subjectAltName = '' } = new X509Certificate(cert);
  const [, commonName = ''] = /^CN=(.*)$/m.exec(subject) ?? [];
  const others = [...subjectAltName.matchAll(/DNS:([^,]+)/g)].map(([, name = '']) => name);
  return [...new Set([commonName, ...others])];
}
