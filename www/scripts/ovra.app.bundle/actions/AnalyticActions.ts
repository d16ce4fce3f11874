import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { Logger } from '../libs/Logger';
import { reportOutcome } from './reportOutcome';

const logger = Logger.getLogger('AnalyticActions');

export type FetchedAnalyticRules = { server: KZWEB2.Server; rules: readonly KZWEB2.AnalyticRule[] };

/** What can happen to the rules by which recorders judge what their cameras see. */
class AnalyticActionSet {
  fetchAnalyticRules(server: KZWEB2.Server) {
    const { fetchAnalyticRulesSuccess, fetchAnalyticRulesError } = AnalyticActions;
    const report = reportOutcome(
      logger,
      'fetch analytic rules',
      server,
      fetchAnalyticRulesSuccess,
      fetchAnalyticRulesError,
    );
    server.getAnalyticRules(report);
    return server;
  }

  fetchAnalyticRulesSuccess(
    server: KZWEB2.Server,
    rules: readonly KZWEB2.AnalyticRule[],
  ): FetchedAnalyticRules {
    return { server, rules };
  }

  fetchAnalyticRulesError(server: KZWEB2.Server) {
    return server;
  }
}

const AnalyticActions = appFlux.createActions(AnalyticActionSet, 'AnalyticActions');
export default AnalyticActions;
