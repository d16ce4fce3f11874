import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import type { ArchiveTarget } from '../types/ArchiveTarget';
import type { StoredDocument } from '../types/StoredDocument';

export type FetchedArchiveTargets = { server: KZWEB2.Server; targets: readonly ArchiveTarget[] };

/** What can happen to the places where recorders keep old video. */
class ArchiveActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** Finds none so far: the client library has no request for them. */
  fetchArchiveTargets(server: KZWEB2.Server) {
    ArchiveActions.fetchArchiveTargetsSuccess.defer(server, []);
    return server;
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
