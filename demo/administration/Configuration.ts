import type { Site } from '../Site';
import type { Recorder } from '../site/records';
import { Connections } from './Connections';
import { RemoteServers } from './RemoteServers';

/** What a web service keeps of its own configuration, for as long as it runs. */
export class Configuration {
  readonly connections: Connections;
  readonly remoteServers = new RemoteServers();

  /** @param recorders those that it is connected to at first */
  constructor(site: Site, recorders: readonly Recorder[]) {
    this.connections = new Connections(site, recorders);
  }
}
