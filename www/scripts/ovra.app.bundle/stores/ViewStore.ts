import type * as KZWEB2 from '../../api-v2';
import ViewActions, { type FetchedViews } from '../actions/ViewActions';
import { appFlux } from '../libs/appFlux';
import { findByPathId, getPathId } from '../libs/KZWEB2FolderUtil';
import { type ClientView, readClientView } from '../types/ClientView';
import { documentsIn, type StoredDocument } from '../types/StoredDocument';
import { getServerKey } from '../types/StoreUtils';
import { forgetWithOwner } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';

type State = {
  /** By server key, as are the folders. */
  views: Readonly<Record<string, readonly KZWEB2.View[]>>;
  folders: Readonly<Record<string, readonly KZWEB2.ViewFolder[]>>;
  clientViews: readonly ClientView[];
};

/** The arrangements of cameras: those of the recorders, and those that are kept on this device. */
class ViewStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(
      { views: {}, folders: {}, clientViews: [] },
      ViewStoreModel.storageKey,
      ViewActions.loadStorageData,
    );
    this.bindListeners({ onFetchViewsSuccess: ViewActions.fetchViewsSuccess });
    forgetWithOwner(this, 'views', 'folders');
  }

  onLoadStorageData(document: StoredDocument) {
    this.setState({
      clientViews: documentsIn(document, 'clientViews').flatMap((view) => readClientView(view) ?? []),
    });
  }

  onFetchViewsSuccess({ server, views, viewFolders }: FetchedViews) {
    const { state } = this;
    const key = getServerKey(server);
    this.setState({
      views: { ...state.views, [key]: views },
      folders: { ...state.folders, [key]: viewFolders },
    });
  }

  static readonly storageKey = 'views';
  static toStorageData(): StoredDocument {
    return { clientViews: ViewStore.getState().clientViews };
  }

  static toExportData(): StoredDocument {
    return ViewStore.toStorageData();
  }

  /** The view's folders and name, by which it is known on every recorder. */
  static generateHistoryName(view: KZWEB2.View): string {
    return getPathId(view, ViewStore.getState().folders);
  }

  static getView(id: string): KZWEB2.View | undefined {
    const { views, folders } = ViewStore.getState();
    return findByPathId(views, folders, id);
  }

  static getClientView(name: string): ClientView | undefined {
    return ViewStore.getState().clientViews.find((view) => view.name === name);
  }
}

const ViewStore = appFlux.createStore(ViewStoreModel, 'ViewStore');
export default ViewStore;
