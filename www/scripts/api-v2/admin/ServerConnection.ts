import { credStatus } from '../head/credStatus';

/** What became of the two accounts that a web service has on a recorder, each one of `credStatus`. */
export class LoginStatus {
  constructor(
    readonly passthrough: string = credStatus.notPresent,
    readonly powerUser: string = credStatus.notPresent,
  ) {}
}

/**
 * How a web service connects to a recorder. Clients know the recorder behind it as a `Server`. The record holds passwords,
 * so it belongs into no log.
 */
export class ServiceServerConfiguration {
  readonly status: LoginStatus | null;

  /**
   * @param id given by the web service when the connection is added
   * @param timeout how long the web service waits for the recorder, in its own unit
   * @param passthrough whether everyone may use the recorder through the account of `username`
   * @param autopopulate without a meaning any more
   * @param powerUser whether the web service has an account for what it does outside of every log-in, such as notifying
   * @param name the recorder's own, which can't be changed here
   */
  constructor(
    public id = 0,
    public address = '',
    public port = 0,
    public timeout = 0,
    public passthrough = false,
    public username = '',
    public password = '',
    public autopopulate = false,
    public powerUser = false,
    public powerUserUsername = '',
    public powerUserPassword = '',
    public name = '',
    status: { passthrough?: string; powerUser?: string } | null = null,
  ) {
    this.status = status && new LoginStatus(status.passthrough, status.powerUser);
  }
}

/** A recorder that connects to the web service by itself. The record holds passwords, so it belongs into no log. */
export class ServiceRemoteServerConfiguration {
  /**
   * @param identifier by which the web service knows it
   *
   * The others are those of `ServiceServerConfiguration`.
   */
  constructor(
    public id = 0,
    public identifier = '',
    public timeout = 0,
    public passthrough = false,
    public username = '',
    public password = '',
    public autopopulate = false,
    public powerUser = false,
    public powerUserUsername = '',
    public powerUserPassword = '',
    public name = '',
  ) {}
}

/** Whether and where a web service listens for recorders that connect to it by themselves. */
export class ServiceRemoteServerSettingsConfiguration {
  constructor(
    public enabled = false,
    public port = 35_111,
  ) {}
}

/** A recorder that the web service has found in its own network. */
export class DiscoveryServer {
  constructor(
    readonly address: string,
    readonly port: number,
    readonly name = '',
    readonly macAddress = '',
    readonly model = '',
    readonly serial = '',
  ) {}
}
