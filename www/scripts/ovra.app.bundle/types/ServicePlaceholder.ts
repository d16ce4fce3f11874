import * as KZWEB2 from '../../api-v2';

/** Stands for a whole web service among recorders, as while it has none. */
export class ServicePlaceholder extends KZWEB2.Server {
  readonly isService = true;

  constructor(service: KZWEB2.Service) {
    super(service, KZ._('Address Configuration'));
  }
}

export const isServicePlaceholder = (server: KZWEB2.Server): server is ServicePlaceholder =>
  server instanceof ServicePlaceholder;
