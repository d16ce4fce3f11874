import UiStateActions from '../actions/UiStateActions';
import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';
import { PersistedStoreModel } from './PersistedStoreModel';

type UiState = { document: StoredDocument; fullscreen: boolean };

/** What pages, lists and forms look like. */
class UiStateStoreModel extends PersistedStoreModel<UiState> {
  constructor() {
    super({ document: {}, fullscreen: false }, UiStateStoreModel.storageKey, UiStateActions.loadStorageData);
    this.bindListeners({ onSetFullScreen: UiStateActions.setFullScreen });
  }

  onLoadStorageData(document: StoredDocument) {
    this.setState({ document });
  }

  onSetFullScreen(fullscreen: boolean) {
    this.updateState({ fullscreen });
  }

  static readonly storageKey = 'uiState';
  static toStorageData = (): StoredDocument => UiStateStore.getState().document;
  static toExportData = (): StoredDocument => UiStateStore.toStorageData();

  static getFullScreen = (): boolean => UiStateStore.getState().fullscreen;
}

const UiStateStore = appFlux.createStore(UiStateStoreModel, 'UiStateStore');
export default UiStateStore;
