import {
  configAccessLevel,
  httpPolicy,
  serviceExternalAuthTypes,
  serviceLogFileIntervalTypes,
  serviceLoggingLevels,
} from '../head/serviceConfigTypes';

/** How a web service keeps its log. */
export class ServiceLogFileConfiguration {
  /**
   * @param interval the age at which the log begins a new file, in the unit that `type` names
   * @param type one of `serviceLogFileIntervalTypes`
   * @param count how many older files are kept
   * @param level one of `serviceLoggingLevels`
   */
  constructor(
    public interval = 0,
    public type: string = serviceLogFileIntervalTypes.none,
    public count = 0,
    public level: number = serviceLoggingLevels.NOTSET,
  ) {}
}

/** The ports at which a web service listens. */
export class ServicePortsConfiguration {
  http: number;
  https: number;
  ws: number;
  wss: number;
  /** One of `httpPolicy`. */
  httpPolicy: string;

  /** Web services send 0 for a port that they leave to the default. */
  constructor(
    http?: number | null,
    https?: number | null,
    ws?: number | null,
    wss?: number | null,
    policy?: string | null,
  ) {
    this.http = http || 80;
    this.https = https || 443;
    this.ws = ws || 8082;
    this.wss = wss || 8083;
    this.httpPolicy = policy || httpPolicy.none;
  }
}

/** What a web service is called, and how it deals with its clients. */
export class ServiceBasicConfiguration {
  autocomplete: boolean;
  relay: boolean;

  /**
   * @param url the address at which it is reached from outside
   * @param csrf whether requests that change something must prove that they come from a page of the web service
   * @param loginExpiration the days after which a saved log-in expires
   * @param inactivityTimeout in the unit of the web service
   * @param autocomplete whether browsers may fill in the fields of its pages
   * @param relay whether it can be reached through the network relay
   */
  constructor(
    public name = '',
    public url = '',
    public ports: ServicePortsConfiguration | null = null,
    public csrf = true,
    public loginExpiration = 30,
    public inactivityTimeout = 0,
    autocomplete: unknown = false,
    relay: unknown = false,
  ) {
    this.autocomplete = Boolean(autocomplete);
    this.relay = Boolean(relay);
  }
}

/** Where a web service learns of newer versions of itself. */
export class ServiceUpdateConfiguration {
  /** @param timeout how long it waits for the file at that address, in its own unit */
  constructor(
    public url = '',
    public timeout = 0,
  ) {}
}

/** Through what else than its recorders a web service logs its users in. */
export class ServiceExternalAuthConfiguration {
  /** The address of the Tessaly Manager. Like the account, it belongs to that kind of log-in alone. */
  url = '';
  /** An administrator there, as whom the web service asks for the recorders and their accounts. */
  user = '';
  password = '';

  /** @param type one of `serviceExternalAuthTypes` */
  constructor(
    public type: string = serviceExternalAuthTypes.none,
    options: { url?: string; user?: string; password?: string } = {},
  ) {
    if (type !== serviceExternalAuthTypes.qdm) return;
    const { url = '', user = '', password = '' } = options;
    Object.assign(this, { url, user, password });
  }
}

/** The account that may configure a web service. */
export class ServiceAdminConfiguration {
  /** One of `configAccessLevel`. */
  accessLevel: string = configAccessLevel.noRelay;

  /**
   * @param password a new one; the empty text leaves it as it is
   * @param access one of `configAccessLevel`, or the older `localhostRestriction`
   */
  constructor(
    public username?: string,
    public password = '',
    access: string | boolean = configAccessLevel.noRelay,
  ) {
    if (typeof access === 'boolean') this.localhostRestriction = access;
    else this.accessLevel = access;
  }

  /** The same for older web services: whether only their own machine may configure them. */
  get localhostRestriction(): boolean {
    return this.accessLevel === configAccessLevel.localhostOnly;
  }

  set localhostRestriction(isRestricted: boolean) {
    const { localhostOnly, noRelay } = configAccessLevel;
    if (isRestricted !== this.localhostRestriction) this.accessLevel = isRestricted ? localhostOnly : noRelay;
  }
}
