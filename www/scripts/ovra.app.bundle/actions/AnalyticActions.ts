import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';

export type FetchedAnalyticRules = { server: KZWEB2.Server; rules: readonly KZWEB2.AnalyticRule[] };

/** What can happen to the rules by which recorders judge what their cameras see. */
class AnalyticActionSet {
  fetchAnalyticRules(server: KZWEB2.Server) {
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
