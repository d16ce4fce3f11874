import * as KZWEB2 from '../../api-v2';
import { askForState, stateKeys } from '../libs/stateReports';

/**
 * Notes that a recorder is asked for the states of those triggers that are among the items. The returned function takes what
 * it reports, or nothing when it doesn't answer, and leaves out each trigger of which something newer is known.
 */
export function askForTriggerStates(items: readonly object[]) {
  const asked = items.filter((item) => item instanceof KZWEB2.Trigger).map(stateKeys.trigger);
  const request = askForState();
  return (reported: readonly KZWEB2.StatusTriggerItem[]): readonly KZWEB2.StatusTriggerItem[] => {
    const keys = reported.map(({ instance }) => instance && stateKeys.trigger(instance));
    for (const key of asked) if (!keys.includes(key)) request.lose(key);
    return reported.filter((_item, index) => {
      const key = keys[index];
      return key !== undefined && request.answer(key);
    });
  };
}
