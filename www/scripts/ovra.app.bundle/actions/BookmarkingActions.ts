import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { Logger } from '../libs/Logger';
import { believe } from './listings';
import { reportOutcome } from './reportOutcome';

const logger = Logger.getLogger('BookmarkingActions');

export type FetchedCases = { server: KZWEB2.Server; cases: readonly KZWEB2.Case[] };

/** What can happen to bookmarks, and to the cases that gather them. */
class BookmarkingActionSet {
  fetchCases(server: KZWEB2.Server) {
    const { fetchCasesSuccess, fetchCasesError } = BookmarkingActions;
    const report = reportOutcome(
      logger,
      'fetch cases',
      server,
      believe(BookmarkingActions.fetchCases, fetchCasesSuccess),
      fetchCasesError,
    );
    server.service.getCases(report, [server]);
    return server;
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
