import { serverPassthroughErrors } from '../head/states';

/** How many streams of one recorder a web service is processing. */
export class ServerHealthStreamInfo {
  constructor(
    readonly serverID = -1,
    readonly numCompressed = 0,
    readonly numUncompressed = 0,
  ) {}
}

/** How many streams a web service is processing in all. */
export class ServiceHealthStreamInfo {
  constructor(
    readonly numCompressed = 0,
    readonly numUncompressed = 0,
  ) {}
}

/** A web service's connection to one recorder. */
export class ServerHealth {
  /** @param users the names of those who are working with the recorder */
  constructor(
    readonly serverID = -1,
    readonly serverAddress = '',
    readonly liveConnections = 0,
    readonly searchConnections = 0,
    readonly passthroughError: number = serverPassthroughErrors.none,
    readonly users: readonly string[] = [],
    readonly streams: ServerHealthStreamInfo | null = null,
  ) {}
}

export class ServiceHealthVersionInfo {
  /** @param kzapiVersion of the library through which the web service talks to recorders */
  constructor(
    readonly version = '',
    readonly kzapiVersion = '',
    readonly webServerVersion = '',
  ) {}
}

/** The operating system that a web service runs on. */
export class ServiceHealthOsInfo {
  /** @param node the machine's name in the network */
  constructor(
    readonly system = '',
    readonly release = '',
    readonly version = '',
    readonly machine = '',
    readonly processor = '',
    readonly node = '',
  ) {}
}

/** One process of a web service. */
export class ServiceHealthProcessInfo {
  /**
   * @param cpu in percent
   * @param ram in bytes
   * @param serverId the recorder that the process works for, if it is only one
   */
  constructor(
    readonly name = '',
    readonly cpu = 0,
    readonly ram = 0,
    readonly serverId: number | null = null,
  ) {}
}

/** The load of the machine that a web service runs on. */
export class ServiceHealthSystemInfo {
  /**
   * @param totalMemory in bytes, as is `availableMemory`
   * @param cpu in percent
   */
  constructor(
    readonly cores = 0,
    readonly totalMemory = 0,
    readonly availableMemory = 0,
    readonly cpu = 0,
  ) {}
}

/** How a web service is doing. Older ones tell less, newer ones list no recorders. */
export class ServiceHealth {
  /** @param uptime in seconds */
  constructor(
    readonly uptime = 0,
    readonly servers: readonly ServerHealth[] = [],
    readonly versionInfo: ServiceHealthVersionInfo | null = null,
    readonly osInfo: ServiceHealthOsInfo | null = null,
    readonly processInfo: readonly ServiceHealthProcessInfo[] = [],
    readonly systemInfo: ServiceHealthSystemInfo | null = null,
    readonly streamInfo: ServiceHealthStreamInfo | null = null,
  ) {}
}
