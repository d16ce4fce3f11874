import { videoExportFormatTypes } from '../../api-v2/head/mediaTypes';
import type { ItemId } from '../../api-v2/ItemId';
import type { RecorderMap } from '../../api-v2/video/RecorderMap';
import type { View } from '../../api-v2/video/View';
import { subscribe } from '../core/bus';
import { ownId } from '../core/ownId';
import type { SystemRecord } from '../core/records';
import { type SharedList, state } from '../state/state';
import { serviceLinks } from '../systems/serviceLinks';

/** The sessions under which systems have been asked for a list. Another log-in may bring more. */
type Sessions = ReadonlyMap<SystemRecord, string>;

const sessionsOf = (systems: readonly SystemRecord[]): Sessions =>
  new Map(systems.map((system) => [system, system.server.sessionId]));

const isListed = (system: SystemRecord, sessions: Sessions): boolean =>
  sessions.get(system) === system.server.sessionId;

const isComplete = (name: SharedList): boolean =>
  !state.failedLists.has(name) && !serviceLinks[name]?.isDoubted();

/** What the web service has listed of all systems together. It listens from the start, since an address can be late. */
export class ServiceLists {
  #views: readonly View[] = [];
  #maps: readonly RecorderMap[] = [];
  #viewSessions: Sessions = new Map();
  #mapSessions: Sessions = new Map();
  #exportFormats: readonly string[] = [];

  /** @param onChange is called when there are other views or maps */
  constructor(onChange: () => void) {
    subscribe('serversViewsLoaded', (systems, views) => {
      this.#viewSessions = sessionsOf(systems);
      this.#views = views;
      onChange();
    });
    subscribe('serverMapsLoaded', (systems, maps) => {
      this.#mapSessions = sessionsOf(systems);
      this.#maps = maps;
      onChange();
    });
    subscribe('videoExportFormatsRetrieved', (formats) => {
      this.#exportFormats = formats;
    });
  }

  hasView = (name: string): boolean => this.#views.some((view) => view.name === name);

  /** Older addresses have the session id in the map's id, too. */
  findMap(system: SystemRecord, id: ItemId): RecorderMap | undefined {
    const ids = [`${id}`, ownId(id)];
    return this.#maps.find((map) => map.server === system.server && ids.includes(ownId(map.id)));
  }

  /** Whether a view or map of the system that isn't listed doesn't exist, either. */
  hasAllViewsOf = (system: SystemRecord): boolean =>
    isListed(system, this.#viewSessions) && isComplete('views');

  hasAllMapsOf = (system: SystemRecord): boolean => isListed(system, this.#mapSessions) && isComplete('maps');

  /** The export dialog offers all formats of the web service but the raw one. */
  offersFormat = (format: string): boolean =>
    format !== videoExportFormatTypes.ps && this.#exportFormats.includes(format);
}
