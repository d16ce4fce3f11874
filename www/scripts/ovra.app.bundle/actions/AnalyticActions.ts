import type * as KZWEB2 from '../../api-v2';
import type { ItemId } from '../../api-v2/ItemId';
import { appFlux } from '../libs/appFlux';
import { type Renewal, reportList } from './listings';

export type FetchedAnalyticRules = { server: KZWEB2.Server; rules: readonly KZWEB2.AnalyticRule[] };

/** An event that a rule has raised. */
export type AnalyticRuleEvent = {
  rule: KZWEB2.AnalyticRule;
  /** In the order in which it came. The keys are names of `ruleEventMetaDataTypes`, or others. */
  metadata: readonly { key: string; value: string | number }[];
  /** One of `analyticRuleSourceType`. */
  sourceType: number;
  /** The camera or audio device that was analysed. */
  sourceId?: ItemId;
  /** By the clock of the recorder. */
  time: Date;
  /** When the application heard of it, by the clock of this device, if it didn't start or wake up for that. */
  arrivedAt?: Date | undefined;
};

/** What can happen to the rules by which recorders judge what their cameras see. */
class AnalyticActionSet {
  fetchAnalyticRules(server: KZWEB2.Server, renewal?: Renewal) {
    const report = reportList(AnalyticActions, 'fetchAnalyticRules', server, renewal);
    server.getAnalyticRules(report);
    return renewal ? undefined : server;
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

  /** Chooses the event of which the page tells. */
  setActiveEvent(event: AnalyticRuleEvent) {
    return event;
  }
}

const AnalyticActions = appFlux.createActions(AnalyticActionSet, 'AnalyticActions');
export default AnalyticActions;
