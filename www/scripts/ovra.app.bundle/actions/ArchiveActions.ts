import * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { type ArchiveTarget, fromTarget } from '../types/ArchiveTarget';
import type { StoredDocument } from '../types/StoredDocument';
import { type Renewal, reportList } from './listings';

export type FetchedArchiveTargets = { server: KZWEB2.Server; targets: readonly ArchiveTarget[] };

/** What can happen to the places where recorders keep old video. */
class ArchiveActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** Finds none where the web view has no database: such a device has too little memory to search a cloud. */
  fetchArchiveTargets(server: KZWEB2.Server, renewal?: Renewal) {
    if (!window.indexedDB) {
      ArchiveActions.fetchArchiveTargetsSuccess.defer(server, []);
      renewal?.(new KZWEB2.ResponseStatus(true));
      return server;
    }
    const report = reportList(ArchiveActions, 'fetchArchiveTargets', server, renewal);
    server.configuration.getArchiveTargets((status, targets = []) => report(status, targets.map(fromTarget)));
    return renewal ? undefined : server;
  }

  fetchArchiveTargetsSuccess(
    server: KZWEB2.Server,
    targets: readonly ArchiveTarget[],
  ): FetchedArchiveTargets {
    return { server, targets };
  }

  fetchArchiveTargetsError(server: KZWEB2.Server) {
    return server;
  }
}

const ArchiveActions = appFlux.createActions(ArchiveActionSet, 'ArchiveActions');
export default ArchiveActions;
