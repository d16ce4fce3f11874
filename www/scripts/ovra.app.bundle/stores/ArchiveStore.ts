import type * as KZWEB2 from '../../api-v2';
import ArchiveActions, { type FetchedArchiveTargets } from '../actions/ArchiveActions';
import ServiceActions from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import type { ArchiveCamera } from '../types/ArchiveCamera';
import type { ArchiveTarget } from '../types/ArchiveTarget';
import type { StoredDocument } from '../types/StoredDocument';
import { getServerKey, getServiceKey, withoutOwners } from '../types/StoreUtils';
import { PersistedStoreModel } from './PersistedStoreModel';

type State = {
  /** What earlier runs have left. */
  document: StoredDocument;
  /** What the recorders have told in this run, by server key. */
  targets: Readonly<Record<string, readonly ArchiveTarget[]>>;
};

/** Where recorders keep old video. Each place is reached by a log-in of its own. */
class ArchiveStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super({ document: {}, targets: {} }, ArchiveStoreModel.storageKey, ArchiveActions.loadStorageData);
    this.bindListeners({
      onFetchArchiveTargetsSuccess: ArchiveActions.fetchArchiveTargetsSuccess,
      onDeleteService: ServiceActions.deleteService,
    });
  }

  onLoadStorageData(document: StoredDocument) {
    this.setState({ document });
  }

  onFetchArchiveTargetsSuccess({ server, targets }: FetchedArchiveTargets) {
    this.setState({ targets: { ...this.state.targets, [getServerKey(server)]: targets } });
  }

  onDeleteService(service: KZWEB2.Service) {
    this.setState({ targets: withoutOwners(this.state.targets, getServiceKey(service)) });
  }

  static readonly storageKey = 'archive';
  static toStorageData(): StoredDocument {
    return ArchiveStore.getState().document;
  }

  /** Nothing of it is of use without its passwords. */
  static toExportData(includeCredentials = false): StoredDocument {
    return includeCredentials ? ArchiveStore.toStorageData() : {};
  }

  /** Where a cloud copy lies. */
  static getTargetForArchiveCamera({ serverKey, targetId }: ArchiveCamera): ArchiveTarget | undefined {
    return ArchiveStore.getState().targets[serverKey]?.find(({ id }) => id === targetId);
  }
}

const ArchiveStore = appFlux.createStore(ArchiveStoreModel, 'ArchiveStore');
export default ArchiveStore;
