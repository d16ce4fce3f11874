import ApplicationActions from '../actions/ApplicationActions';
import ServiceActions, { type RenumberedServers } from '../actions/ServiceActions';
import { type ActionReference, StoreModel } from '../libs/appFlux';
import { isStoredDocument, type StoredDocument } from '../types/StoredDocument';
import { genServerKey } from '../types/StoreUtils';
import { refileServers } from './refile';

/**
 * The base of every store that outlives a run: it takes its document at the start and its part of a restored
 * backup, and forgets everything when all data is reset.
 */
export abstract class PersistedStoreModel<State extends object> extends StoreModel<State> {
  readonly #storageKey: string;

  /** @param storageKey the name of the store's document, and of its part in a backup */
  constructor(initialState: State, storageKey: string, loadStorageData: ActionReference<StoredDocument>) {
    super(initialState);
    this.#storageKey = storageKey;
    this.bindListeners({
      onLoadStorageData: loadStorageData,
      onApplyRestoreData: ApplicationActions.applyRestoreData,
      onResetAllData: ApplicationActions.resetAllData,
    });
    this.bindAction(ServiceActions.renumberServers, (renumbered) => this.#refile(renumbered));
  }

  abstract onLoadStorageData(document: StoredDocument): void;

  /** A backup without the store's part leaves the store as it is. */
  onApplyRestoreData(backup: StoredDocument): void {
    const own = backup[this.#storageKey];
    if (isStoredDocument(own)) this.onLoadStorageData(own);
    else this.preventChange();
  }

  onResetAllData(): void {
    this.recycle();
  }

  #refile({ service, ids }: RenumberedServers): void {
    const keys = new Map(
      Array.from(ids, ([id, next]) => [genServerKey(service, id), genServerKey(service, next)]),
    );
    this.setState(refileServers(this.state, (serverKey) => keys.get(serverKey)));
  }
}
