import * as KZWEB2 from '../../api-v2';
import { type StateRequest, stateKeys } from '../libs/stateReports';

/**
 * Notes what a recorder reports of those triggers that are among the items it was asked for: nothing when it hasn't answered.
 * Leaves out each trigger of which something newer is known.
 */
export function takeTriggerStates(
  request: StateRequest,
  items: readonly object[],
  reported: readonly KZWEB2.StatusTriggerItem[],
): readonly KZWEB2.StatusTriggerItem[] {
  const asked = items.filter((item) => item instanceof KZWEB2.Trigger).map(stateKeys.trigger);
  const keys = reported.map(({ instance }) => instance && stateKeys.trigger(instance));
  const told = new Set(keys);
  for (const key of asked) if (!told.has(key)) request.lose(key);
  return reported.filter((_item, index) => {
    const key = keys[index];
    return key !== undefined && request.answer(key);
  });
}
