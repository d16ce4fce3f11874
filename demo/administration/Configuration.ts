import type { Site } from '../Site';
import type { Recorder } from '../site/records';
import type { DemoOptions, Maintenance } from '../steering';
import { Certificates } from './Certificates';
import { Connections } from './Connections';
import { Ports } from './Ports';
import { RemoteServers } from './RemoteServers';
import { Restarts } from './Restarts';
import { ServiceLog } from './ServiceLog';
import { type Settings, settingsAtStart } from './Settings';
import { Updates } from './Updates';

/** What a web service keeps of its own configuration, for as long as it runs. */
export class Configuration {
  readonly connections: Connections;
  readonly remoteServers = new RemoteServers();
  readonly settings: Settings;
  readonly ports: Ports;
  readonly certificates: Certificates;
  readonly log = new ServiceLog();
  readonly updates: Updates;
  readonly restarts: Restarts;
  /** How tests have it go wrong. */
  readonly maintenance: Maintenance = {};

  /** @param recorders those that it is connected to at first */
  constructor(
    site: Site,
    recorders: readonly Recorder[],
    private readonly options: DemoOptions,
  ) {
    this.connections = new Connections(site, recorders);
    this.settings = settingsAtStart(options);
    this.ports = new Ports(site.entrances, site.broker.entrances);
    this.certificates = new Certificates(site.secrets, this.maintenance, options.protocol === 'https');
    this.updates = new Updates(site, this.maintenance);
    this.restarts = new Restarts(site);
  }

  /**
   * Forgets all that was set, the certificate included.
   * @returns the ports of the start that others have by now: then nothing is forgotten
   */
  async restoreDefaults(keepsPorts: boolean): Promise<number[]> {
    const conflicts = keepsPorts ? [] : await this.ports.restoreDefaults();
    if (conflicts.length > 0) return conflicts;
    Object.assign(this.settings, settingsAtStart(this.options));
    this.log.restoreDefaults();
    this.certificates.delete();
    this.connections.restoreDefaults();
    this.remoteServers.restoreDefaults();
    return [];
  }
}
