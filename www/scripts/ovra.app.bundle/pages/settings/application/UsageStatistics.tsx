/*
 * Joins a switch to the usage statistics setting in the state container, and draws nothing where
 * statistics aren't available. Reading goes through a selector and writing through a dispatched
 * action, so no copy is kept here.
 */
import { stateContainer } from '../../../stores/container';
import { isStatsAvailable } from '../../../stores/container/app';
import { setEnableUsageStats, usageStatsEnabled } from '../../../stores/container/settings';
import { SettingSwitch } from '../SettingSwitch';

/** Whether usage statistics may be sent, in a build that can send any. */
export const UsageStatistics = () =>
  isStatsAvailable() && (
    <SettingSwitch
      name={KZ.N_('Usage Statistics')}
      description={KZ.N_('Toggle the collection of usage statistics.')}
      setting={{
        get: () => usageStatsEnabled(stateContainer.getState()),
        set: (isAllowed) => stateContainer.dispatch(setEnableUsageStats(isAllowed)),
      }}
    />
  );
