import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';

export type FetchedViews = {
  server: KZWEB2.Server;
  views: readonly KZWEB2.View[];
  viewFolders: readonly KZWEB2.ViewFolder[];
};

/** What can happen to views, the arrangements of cameras. */
class ViewActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  fetchViews(server: KZWEB2.Server) {
    return server;
  }

  fetchViewsSuccess(
    server: KZWEB2.Server,
    views: readonly KZWEB2.View[],
    viewFolders: readonly KZWEB2.ViewFolder[],
  ): FetchedViews {
    return { server, views, viewFolders };
  }

  fetchViewsError(server: KZWEB2.Server) {
    return server;
  }
}

const ViewActions = appFlux.createActions(ViewActionSet, 'ViewActions');
export default ViewActions;
