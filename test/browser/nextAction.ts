import {
  type ActionReference,
  appFlux,
  type DispatchedAction,
  StoreModel,
} from '../../www/scripts/ovra.app.bundle/libs/appFlux';

class ActionLogModel extends StoreModel<{ latest?: DispatchedAction }> {
  constructor() {
    super({});
  }

  protected override reduce(_state: object, latest: DispatchedAction) {
    return { latest };
  }
}
const ActionLog = appFlux.createStore(ActionLogModel, 'ActionLog');

/** Waits for the next dispatch of one of the actions. Call it before what leads to the dispatch. */
export function nextAction(...expected: readonly ActionReference[]): Promise<DispatchedAction> {
  return new Promise((resolve) => {
    const unsubscribe = ActionLog.listen(({ latest }) => {
      if (!latest || !expected.some(({ id }) => id === latest.id)) return;
      unsubscribe();
      resolve(latest);
    });
  });
}
