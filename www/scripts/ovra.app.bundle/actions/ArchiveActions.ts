import * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { Logger } from '../libs/Logger';
import { type ArchiveTarget, fromTarget } from '../types/ArchiveTarget';
import type { StoredDocument } from '../types/StoredDocument';
import { type Renewal, reportList } from './listings';

const logger = Logger.getLogger('ArchiveActions');

export type FetchedArchiveTargets = { server: KZWEB2.Server; targets: readonly ArchiveTarget[] };

/** What can happen to the places where recorders keep old video. */
class ArchiveActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** Finds none where the web view has no database: such a device has too little memory to search a cloud. */
  fetchArchiveTargets(server: KZWEB2.Server, renewal?: Renewal) {
    const { fetchArchiveTargetsSuccess, fetchArchiveTargetsError } = ArchiveActions;
    if (!window.indexedDB) {
      fetchArchiveTargetsSuccess.defer(server, []);
      renewal?.(new KZWEB2.ResponseStatus(true));
      return server;
    }
    const report = reportList(
      logger,
      'fetch archive targets',
      server,
      ArchiveActions.fetchArchiveTargets,
      (_server, targets: readonly KZWEB2.ArchiveTarget[]) =>
        fetchArchiveTargetsSuccess(server, targets.map(fromTarget)),
      fetchArchiveTargetsError,
      renewal,
    );
    server.configuration.getArchiveTargets(report);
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
