import * as KZWEB2 from '../../api-v2';
import ViewActions, { type FetchedViews } from '../actions/ViewActions';
import { appFlux } from '../libs/appFlux';
import type { Copies } from '../libs/copies';
import { createTree } from '../libs/createTree';
import { type FolderTree, sortEntries, type TreeEntry } from '../libs/FolderTree';
import { alignFolderIds, type ByServerKey } from '../libs/KZWEB2FolderUtil';
import { memoiseLast } from '../libs/memoiseLast';
import { generateSort, type ListSortType } from '../libs/SortUtils';
import { type ClientView, readClientView } from '../types/ClientView';
import { documentsIn, type StoredDocument } from '../types/StoredDocument';
import { getRecorderIdentity, getServerKey, itemKey } from '../types/StoreUtils';
import { awaitRecorders } from './awaitRecorders';
import { forgetWithOwner } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';
import { withListOf } from './withListOf';

type State = {
  /** As the recorders have them. */
  views: ByServerKey<KZWEB2.View>;
  /** Folders of the same path have the same id on all recorders. */
  folders: ByServerKey<KZWEB2.ViewFolder>;
  nextFolderId: number;
  clientViews: readonly ClientView[];
};

/** A view or a folder of the recorders, or a view of this device. */
export type ViewEntry = TreeEntry<KZWEB2.View | ClientView>;

/** The arrangements of cameras: those of the recorders, and those that are kept on this device. */
class ViewStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(
      { views: {}, folders: {}, nextFolderId: 0, clientViews: [] },
      ViewStoreModel.storageKey,
      ViewActions.loadStorageData,
    );
    this.bindListeners({
      onFetchViewsSuccess: ViewActions.fetchViewsSuccess,
      onUpdateClientView: ViewActions.updateClientView,
      onRemoveClientView: ViewActions.removeClientView,
    });
    forgetWithOwner(this, 'views', 'folders');
    awaitRecorders(this);
  }

  onLoadStorageData(document: StoredDocument) {
    this.setState({
      clientViews: documentsIn(document, 'clientViews').flatMap((view) => readClientView(view) ?? []),
    });
  }

  onFetchViewsSuccess({ server, views, viewFolders }: FetchedViews) {
    const { state } = this;
    const nextFolderId = alignFolderIds(state.folders, viewFolders, state.nextFolderId);
    this.setState({
      views: withListOf(server, views, state.views),
      folders: withListOf(server, viewFolders, state.folders),
      nextFolderId,
    });
  }

  /** A view of the same name gives up its place; any other joins the list at its end. */
  onUpdateClientView(view: ClientView) {
    const { clientViews } = this.state;
    const place = clientViews.findIndex(({ name }) => name === view.name);
    this.setState({ clientViews: place < 0 ? [...clientViews, view] : clientViews.with(place, view) });
  }

  onRemoveClientView(name: string) {
    const { clientViews } = this.state;
    const kept = clientViews.filter((view) => view.name !== name);
    if (kept.length === clientViews.length) return this.preventChange();
    this.setState({ clientViews: kept });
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
    return getTree().getId(view);
  }

  /** The view to which a panel belongs, as its recorder has it: others may have one of that name, with another id. */
  static findRecordersView(item: KZWEB2.ViewSlotItem): KZWEB2.View | undefined {
    const { serverInstance } = item;
    const views = serverInstance && ViewStore.getState().views[getServerKey(serverInstance)];
    return views?.find(({ items }) => items.includes(item));
  }

  /** @param ownerKey the recorder or web service that is meant, if one is: others may have another view of that name */
  static getView(id: string, ownerKey?: string): KZWEB2.View | undefined {
    return ownerKey ? getTree().findNear(id, [ownerKey]) : getTree().find(id);
  }

  /** Each view of the recorders once. The very same tree until one changes. */
  static getTree(): FolderTree<KZWEB2.View> {
    return getTree();
  }

  /** The views of this device, then those of all recorders in their folders. The very same list until one changes. */
  static getAllGroupedViews(sort?: ListSortType): readonly ViewEntry[] {
    return groupViews(getTree(), ViewStore.getState().clientViews, sort);
  }

  static getClientView(name: string): ClientView | undefined {
    return ViewStore.getState().clientViews.find((view) => view.name === name);
  }

  static getClientViews(): readonly ClientView[] {
    return ViewStore.getState().clientViews;
  }
}

const ViewStore = appFlux.createStore(ViewStoreModel, 'ViewStore');
export default ViewStore;

/** A view that several recorders have shows the items of each. */
const mergeViews = (copies: Copies<KZWEB2.View>): KZWEB2.View => {
  const [{ name, folder, layout, layoutInfo, order, description, id }] = copies;
  const items = copies.flatMap((view) => view.items);
  return new KZWEB2.View(name, folder, items, layout, layoutInfo, order, undefined, description, id);
};

/** The panels, each with its camera. */
const listPanels = ({ items }: KZWEB2.View) =>
  items.flatMap(({ type, serverInstance: server, slotIndex, id }): [slot: number, camera: string][] =>
    type === KZWEB2.Camera && server ? [[slotIndex, itemKey(getRecorderIdentity(server), id)]] : [],
  );

const buildTree = memoiseLast((views: State['views'], folders: State['folders']) =>
  createTree(views, folders, listPanels, mergeViews),
);

const getTree = () => {
  const { views, folders } = ViewStore.getState();
  return buildTree(views, folders);
};

const groupViews = memoiseLast(
  (
    tree: FolderTree<KZWEB2.View>,
    clientViews: readonly ClientView[],
    sort?: ListSortType,
  ): readonly ViewEntry[] => {
    const own = clientViews.map((item) => ({ path: item.name, item }));
    return sortEntries([...own, ...tree.getEntries(tree.items.toSorted(byOrder))], sort);
  },
);

const byOrder = generateSort(['order']);
