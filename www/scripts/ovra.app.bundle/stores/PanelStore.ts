import type * as KZWEB2 from '../../api-v2';
import PanelActions, { type PanelLayout } from '../actions/PanelActions';
import { appFlux } from '../libs/appFlux';
import { PanelGroupTypes } from '../libs/PanelGroupTypes';
import type { StoredDocument } from '../types/StoredDocument';
import { PersistedStoreModel } from './PersistedStoreModel';

type PanelState = {
  document: StoredDocument;
  /** By panel group. */
  layouts: Readonly<Record<string, KZWEB2.Layout>>;
  isAssociationBarShown: boolean;
};

const initialState: PanelState = { document: {}, layouts: {}, isAssociationBarShown: false };

/** What the video panels show. */
class PanelStoreModel extends PersistedStoreModel<PanelState> {
  constructor() {
    super(initialState, PanelStoreModel.storageKey, PanelActions.loadStorageData);
    this.bindListeners({
      onSetLayout: PanelActions.setLayout,
      onSetShowAssociationBar: PanelActions.setShowAssociationBar,
    });
  }

  onLoadStorageData(document: StoredDocument) {
    this.setState({ document });
  }

  onSetLayout({ id, layout }: PanelLayout) {
    if (this.state.layouts[id] === layout) return this.preventChange();
    this.setState({ layouts: { ...this.state.layouts, [id]: layout } });
  }

  onSetShowAssociationBar(isAssociationBarShown: boolean) {
    this.updateState({ isAssociationBarShown });
  }

  static readonly storageKey = 'panels';
  static toStorageData = (): StoredDocument => PanelStore.getState().document;
  static toExportData = (): StoredDocument => PanelStore.toStorageData();

  static getLayout = (groupId: string): KZWEB2.Layout | undefined => PanelStore.getState().layouts[groupId];
  /** Whether the live page is one long list of panels in place of a layout. */
  static isScrollView = (): boolean =>
    PanelStore.getLayout(PanelGroupTypes.live)?.name.includes('ScrollView') ?? false;
  static getShowAssociationBar = (): boolean => PanelStore.getState().isAssociationBarShown;
}

const PanelStore = appFlux.createStore(PanelStoreModel, 'PanelStore');
export default PanelStore;
