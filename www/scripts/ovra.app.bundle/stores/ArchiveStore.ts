import { groupBy } from '../../api-v2/util/groupBy';
import ArchiveActions, { type FetchedArchiveTargets } from '../actions/ArchiveActions';
import { appFlux } from '../libs/appFlux';
import type { ArchiveCamera } from '../types/ArchiveCamera';
import { type ArchiveTarget, fromStorage } from '../types/ArchiveTarget';
import { documentsIn, type StoredDocument } from '../types/StoredDocument';
import { getServerKey, withoutOwners } from '../types/StoreUtils';
import { whenUserLeaves } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';
import { withoutPersonal, withPersonal } from './server/personal';

type State = {
  /** As each recorder has told them last, be it in an earlier run; by server key. */
  targets: Readonly<Record<string, readonly ArchiveTarget[]>>;
};

/**
 * Where recorders keep old video. A cloud is reached by a log-in of its own, so its copies can be searched while their
 * recorder is switched off.
 */
class ArchiveStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super({ targets: {} }, ArchiveStoreModel.storageKey, ArchiveActions.loadStorageData);
    this.bindListeners({
      onFetchArchiveTargetsSuccess: ArchiveActions.fetchArchiveTargetsSuccess,
    });
    whenUserLeaves(this, (ownerKeys) =>
      this.setState({ targets: withoutOwners(this.state.targets, ...ownerKeys) }),
    );
  }

  /** A backup without log-ins has no targets, and leaves those that are known. */
  onLoadStorageData(document: StoredDocument) {
    if (!document.targets) return this.preventChange();
    const targets = documentsIn(document, 'targets').flatMap((target) => fromStorage(target) ?? []);
    const stored = Object.fromEntries(groupBy(targets, ({ serverKey }) => serverKey));
    this.setState({ targets: withPersonal(stored, this.state.targets) });
  }

  onFetchArchiveTargetsSuccess({ server, targets }: FetchedArchiveTargets) {
    this.setState({ targets: { ...this.state.targets, [getServerKey(server)]: targets } });
  }

  static readonly storageKey = 'archive';

  /** With the passwords, which the storage puts into the vault. */
  static toStorageData(): { targets: readonly ArchiveTarget[] } {
    return { targets: Object.values(withoutPersonal(ArchiveStore.getState().targets)).flat() };
  }

  /** Nothing of it is of use without its passwords. */
  static toExportData(includeCredentials = false): { targets?: readonly ArchiveTarget[] } {
    return includeCredentials ? ArchiveStore.toStorageData() : {};
  }

  /** Where a cloud copy lies. */
  static getTargetForArchiveCamera({
    serverKey,
    targetId,
  }: Pick<ArchiveCamera, 'serverKey' | 'targetId'>): ArchiveTarget | undefined {
    return ArchiveStore.getState().targets[serverKey]?.find(({ id }) => id === targetId);
  }
}

const ArchiveStore = appFlux.createStore(ArchiveStoreModel, 'ArchiveStore');
export default ArchiveStore;
