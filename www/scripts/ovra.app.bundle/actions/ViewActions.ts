import * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import type { ClientView } from '../types/ClientView';
import type { StoredDocument } from '../types/StoredDocument';
import { type Renewal, reportList } from './listings';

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

  /** Keeps a view on this device, in place of the one that had its name. */
  updateClientView(view: ClientView) {
    return view;
  }

  removeClientView(name: string) {
    return name;
  }

  fetchViews(server: KZWEB2.Server, renewal?: Renewal) {
    const report = reportList(ViewActions, 'fetchViews', server, renewal);
    try {
      server.service.getViews(report, [server]);
    } catch {
      // Without a key that it needs the library throws, and nobody would hear how the call has ended.
      report(new KZWEB2.ResponseStatus(false, 'The resource key is missing.'));
    }
    return renewal ? undefined : server;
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
