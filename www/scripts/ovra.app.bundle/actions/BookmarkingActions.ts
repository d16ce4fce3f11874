import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { Logger } from '../libs/Logger';
import { type Renewal, reportList } from './listings';

const logger = Logger.getLogger('BookmarkingActions');

export type FetchedCases = { server: KZWEB2.Server; cases: readonly KZWEB2.Case[] };

/** What can happen to bookmarks, and to the cases that gather them. */
class BookmarkingActionSet {
  fetchCases(server: KZWEB2.Server, renewal?: Renewal) {
    const { fetchCasesSuccess, fetchCasesError } = BookmarkingActions;
    const report = reportList(
      logger,
      'fetch cases',
      server,
      BookmarkingActions.fetchCases,
      fetchCasesSuccess,
      fetchCasesError,
      renewal,
    );
    server.service.getCases(report, [server]);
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
