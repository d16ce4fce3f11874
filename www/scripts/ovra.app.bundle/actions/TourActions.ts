import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';
import { type Renewal, reportList } from './listings';

export type FetchedTours = {
  server: KZWEB2.Server;
  tours: readonly KZWEB2.Tour[];
  tourFolders: readonly KZWEB2.TourFolder[];
};

export type StartedTour = {
  /** The panel group. */
  id: string;
  /** Without a tour nothing changes. */
  tour?: KZWEB2.Tour;
  /** The tour's folders and name, by which it is remembered. Without it, the store works it out. */
  itemId?: string;
  service?: KZWEB2.Service | null;
  /** The recorders that have it, or the web service that is meant, since others may have another tour of that name. */
  ownerKeys?: readonly string[];
};

/** Which step of its tour a panel group shows. */
export type TourPosition = { panelGroupId: string; index: number };
/** The seconds for which a panel group has shown it. */
export type TourProgress = { id: string; progress: number };

/** What can happen to tours, the views that follow one another. */
class TourActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  setTour(started: StartedTour) {
    return started;
  }

  pauseTour(groupId: string) {
    return groupId;
  }

  resumeTour(groupId: string) {
    return groupId;
  }

  /** Stops all tours, or lets each go on that the user has not paused. */
  holdTours(isHeld: boolean) {
    return isHeld;
  }

  /** Shows the next step of a group's tour; after the last comes the first. */
  nextView(groupId: string) {
    return groupId;
  }

  previousView(groupId: string) {
    return groupId;
  }

  setTourDisplayIndex(position: TourPosition) {
    return position;
  }

  updateTourProgress(progress: TourProgress) {
    return progress;
  }

  /** Ends the tour of a group, which goes on showing what it shows. */
  removeTour(groupId: string) {
    return groupId;
  }

  fetchTours(server: KZWEB2.Server, renewal?: Renewal) {
    const report = reportList(TourActions, 'fetchTours', server, renewal);
    server.service.getTours(report, [server]);
    return renewal ? undefined : server;
  }

  fetchToursSuccess(
    server: KZWEB2.Server,
    tours: readonly KZWEB2.Tour[],
    tourFolders: readonly KZWEB2.TourFolder[],
  ): FetchedTours {
    return { server, tours, tourFolders };
  }

  fetchToursError(server: KZWEB2.Server) {
    return server;
  }
}

const TourActions = appFlux.createActions(TourActionSet, 'TourActions');
export default TourActions;
