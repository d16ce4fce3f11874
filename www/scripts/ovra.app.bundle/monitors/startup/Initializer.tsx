import { Fragment } from 'react';
import { late } from '../../common/late';
import { NewAppDialog } from '../../dialogs/NewAppDialog';
import { SendUsageStats } from '../../dialogs/SendUsageStats';
import { appRequiresEula } from '../../libs/connection/OvraUtils';
import { useStores } from '../../libs/useStores';
import ApplicationStore from '../../stores/ApplicationStore';
import { isStatsAvailable, shouldDisplaySendUsageStatsDialog } from '../../stores/container/app';
import { useContainer } from '../../stores/container/useContainer';
import StartupStore from '../../stores/StartupStore';
import { RuntimeInitializer } from './RuntimeInitializer';
import { StartupInitializer } from './StartupInitializer';

/** Most users have answered it long ago. */
const UsageStatsDialog = late(async () => (await import('../../dialogs/UsageStatsDialog')).UsageStatsDialog);

/** The gate: nothing connects before the agreement is accepted, and nobody is asked anything during start-up. */
export function Initializer() {
  const { isEulaAccepted, startupOver, resetCount } = useStores(() => ({
    isEulaAccepted: ApplicationStore.isEulaAccepted(),
    startupOver: StartupStore.isOver(),
    resetCount: StartupStore.getResetCount(),
  }));
  const displaySendUsageStats = useContainer(shouldDisplaySendUsageStatsDialog) && isStatsAvailable();

  if (appRequiresEula() && !isEulaAccepted) return null;
  return (
    <>
      {/* A restored backup needs a start-up of its own. */}
      <Fragment key={resetCount}>
        <StartupInitializer />
        <RuntimeInitializer />
      </Fragment>
      {startupOver && <NewAppDialog />}
      {startupOver && displaySendUsageStats && <UsageStatsDialog />}
      <SendUsageStats startupComplete={startupOver} />
    </>
  );
}
