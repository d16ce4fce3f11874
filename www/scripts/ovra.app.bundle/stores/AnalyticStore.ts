import type * as KZWEB2 from '../../api-v2';
import AnalyticActions, {
  type AnalyticRuleEvent,
  type FetchedAnalyticRules,
} from '../actions/AnalyticActions';
import ApplicationActions from '../actions/ApplicationActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { memoiseLast } from '../libs/memoiseLast';
import { type ListSortType, sortItems } from '../libs/SortUtils';
import { getServerKey } from '../types/StoreUtils';
import { forgetWithOwner } from './owners';

type State = {
  /** By server key. */
  analyticRules: Readonly<Record<string, readonly KZWEB2.AnalyticRule[]>>;
  activeEvent?: AnalyticRuleEvent;
};

/** The rules by which recorders judge what their cameras see, and the event of a rule that the user has opened. */
class AnalyticStoreModel extends StoreModel<State> {
  constructor() {
    super({ analyticRules: {} });
    this.bindListeners({
      onFetchAnalyticRulesSuccess: AnalyticActions.fetchAnalyticRulesSuccess,
      onSetActiveEvent: AnalyticActions.setActiveEvent,
      onResetAllData: ApplicationActions.resetAllData,
    });
    forgetWithOwner(this, 'analyticRules');
  }

  onFetchAnalyticRulesSuccess({ server, rules }: FetchedAnalyticRules) {
    this.setState({ analyticRules: { ...this.state.analyticRules, [getServerKey(server)]: rules } });
  }

  /** It stays when its recorder goes: the page still tells what has happened. */
  onSetActiveEvent(activeEvent: AnalyticRuleEvent) {
    this.setState({ activeEvent });
  }

  onResetAllData() {
    this.recycle();
  }

  /** Those of all recorders. The very same list until one changes. */
  static getAnalyticRules(sort?: ListSortType): readonly KZWEB2.AnalyticRule[] {
    return listRules(AnalyticStore.getState().analyticRules, sort);
  }

  static getActiveEvent(): AnalyticRuleEvent | undefined {
    return AnalyticStore.getState().activeEvent;
  }
}

const AnalyticStore = appFlux.createStore(AnalyticStoreModel, 'AnalyticStore');
export default AnalyticStore;

const listRules = memoiseLast((rules: State['analyticRules'], sort?: ListSortType) =>
  sortItems(Object.values(rules).flat(), ['name'], sort),
);
