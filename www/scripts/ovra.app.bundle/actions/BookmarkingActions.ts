/*
 * Asks a recorder for its cases and hands the outcome on as a success or an error action, both of
 * which carry the recorder, so that a receiver knows whose cases they are.
 */
import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { type Renewal, reportList } from './listings';

export type FetchedCases = { server: KZWEB2.Server; cases: readonly KZWEB2.Case[] };

/** What can happen to bookmarks, and to the cases that gather them. */
class BookmarkingActionSet {
  fetchCases(server: KZWEB2.Server, renewal?: Renewal) {
    const report = reportList(BookmarkingActions, 'fetchCases', server, renewal);
    server.service.getCases(report, [server]);
    // Undefined for a caller with a renewal; the cases themselves come later, through the report.
    return renewal ? undefined : server;
  }

  fetchCasesSuccess(server: KZWEB2.Server, cases: readonly KZWEB2.Case[]): FetchedCases {
    return { server, cases };
  }

  fetchCasesError(server: KZWEB2.Server) {
    return server;
  }
}

const BookmarkingActions = appFlux.createActions(BookmarkingActionSet, 'BookmarkingActions');
export default BookmarkingActions;
