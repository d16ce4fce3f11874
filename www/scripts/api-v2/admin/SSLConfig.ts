/** The certificate with which a web service speaks HTTPS. */
export class BasicSSLConfig {
  /**
   * @param commonName the first of its domains
   * @param domains all names that it holds for
   * @param valid whether the web service can use it
   */
  constructor(
    readonly commonName = '',
    readonly domains: readonly string[] = [],
    readonly valid = false,
    readonly expiration: Date | null = null,
  ) {}
}

/** HTTPS with a certificate that an administrator has imported. */
export class ExternalSSLConfig {
  /** @param basic null while HTTPS is off */
  constructor(
    readonly enabled: boolean,
    readonly basic: BasicSSLConfig | null,
  ) {}
}

/** HTTPS with a certificate that the web service gets by itself. */
export class AcmeSSLConfig {
  /**
   * @param basic null while HTTPS is off
   * @param autoRenew whether the web service renews it by itself
   * @param acmeServer the address that it came from
   */
  constructor(
    readonly enabled: boolean,
    readonly basic: BasicSSLConfig | null,
    readonly autoRenew = false,
    readonly acmeServer: string | null = null,
  ) {}
}
