import type { Service } from '../Service';

/** The administration of a web service itself, apart from its recorders. */
export class ServiceConfig {
  /** Proves the administration log-in; null while there is none. */
  authToken: string | null = null;
  /** Whether the token came in a reply header, and so travels in a request header instead of the parameters. */
  secureAuthTokenMethod = false;

  constructor(readonly service: Service) {}
}
