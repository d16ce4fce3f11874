import { relayErrors } from '../head/relayErrors';

export class ServiceIPAddress {
  /** @param mac the hardware address of the network card that has it, where that is known */
  constructor(
    readonly address: string,
    readonly mac = '',
  ) {}
}

/** The addresses that a web service finds out about itself. */
export class ServiceNetworkConfig {
  constructor(
    readonly internalIp: readonly ServiceIPAddress[] = [],
    readonly externalIp: ServiceIPAddress | null = null,
  ) {}
}

/** How a web service is doing with its relay. */
export class ServiceRelayInfo {
  /**
   * @param error one of `relayErrors`
   * @param address that of the web service at the relay, once it is connected
   */
  constructor(
    readonly error: number = relayErrors.none,
    readonly address = '',
  ) {}
}

/** Whether a web service reaches the internet, and which of its ports can be reached from there. */
export class ServiceConnectivity {
  /** @param outbound whether it reaches the internet, without which it can neither notify nor find updates */
  constructor(
    readonly networkConfig: ServiceNetworkConfig,
    readonly outbound = false,
    readonly http = false,
    readonly https = false,
    readonly ws = false,
    readonly wss = false,
    readonly relayInfo: ServiceRelayInfo | null = null,
  ) {}
}

/** Whether a web service speaks HTTPS, and so do its sockets. */
export class ServiceSSLStatus {
  constructor(
    readonly https = false,
    readonly wss = false,
  ) {}
}

export class ServicePushNotificationStatus {
  /** @param certificates whether the web service has all that it needs to notify phones */
  constructor(readonly certificates = false) {}
}

export class ServiceUpdatesStatus {
  /** @param reachable whether the web service can ask for newer versions of itself */
  constructor(readonly reachable = false) {}
}

/** Whether the configuration of a web service is in order. */
export class ServiceConfigStatus {
  constructor(
    readonly ssl: ServiceSSLStatus,
    readonly pushNotifications: ServicePushNotificationStatus,
    readonly updates: ServiceUpdatesStatus,
  ) {}
}

/** Whether a connection between a web service and a recorder works. */
export class ServerConfigStatus {
  /**
   * @param id that of the connection
   * @param passthrough whether the passthrough account is there and valid; `powerUser` says the same of the other one
   * @param remote whether the recorder connects to the web service, and not the other way round
   */
  constructor(
    readonly id: number,
    readonly reachable = false,
    readonly passthrough = false,
    readonly powerUser = false,
    readonly remote = false,
  ) {}
}
