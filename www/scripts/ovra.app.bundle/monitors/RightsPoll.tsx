import { keepCalling } from '@brinmoor/chain/keepCalling';
import { useEffect } from 'react';
import type * as KZWEB2 from '../../api-v2';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import { isLiveWatched } from '../stores/aggregators/isLiveWatched';
import { may } from '../stores/aggregators/may';
import PanelStore from '../stores/PanelStore';
import { getServerKey } from '../types/StoreUtils';
import { renewRights } from '../utils/renewRights';
import { usePolledServers } from './usePolledServers';

/** Milliseconds after which a live panel that may not be watched has its recorder asked again. Each time is a log-in there. */
const PERIOD = 600_000;

/** Finds out whether live panels may be watched again, on a screen that nobody touches and that never pauses. Draws nothing. */
export function RightsPoll() {
  return usePolledServers(isRefusedLive).map((server) => (
    <RecorderPoll key={getServerKey(server)} server={server} />
  ));
}

const isRefusedLive = (server: KZWEB2.Server): boolean =>
  !may('watch', server) &&
  PanelStore.getCamerasArray(PanelGroupTypes.live).some(
    ({ serverKey }) => serverKey === getServerKey(server),
  );

function RecorderPoll({ server }: { server: KZWEB2.Server }) {
  useEffect(() => {
    // Elsewhere nobody misses the panels, and a new log-in would have a search of the recorder opened anew.
    return keepCalling(() => {
      if (isLiveWatched()) renewRights('watch', [server]);
    }, PERIOD);
  }, [server]);
  return null;
}
