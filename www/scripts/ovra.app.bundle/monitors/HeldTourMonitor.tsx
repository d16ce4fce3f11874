import { noop } from 'es-toolkit';
import { useEffect } from 'react';
import { IdleTimer } from '../inactivity/IdleTimer';
import { listenToActivity } from '../inactivity/listenToActivity';
import { useStores } from '../libs/useStores';
import ApplicationStore from '../stores/ApplicationStore';
import HostDeviceStore from '../stores/HostDeviceStore';
import PanelStore from '../stores/PanelStore';
import TourStore from '../stores/TourStore';
import { clearTheWay } from '../utils/clearTheWay';
import { isInUse } from '../utils/isInUse';

/** Milliseconds without a touch. Whoever watches a camera during a tour may rest their hands for long. */
const PATIENCE = 600_000;

/**
 * Has a tour go on that waits for somebody who has left, as on a wall whose screen was wiped: that may have brought a camera into
 * focus, or opened a menu. Draws nothing.
 */
export function HeldTourMonitor() {
  const groupId = useStores(findHeldTour);
  useEffect(() => (groupId === undefined ? undefined : clearWhenLeft(groupId)), [groupId]);
  return null;
}

/** The panel group that is shown, if its tour waits for the user. They end a pause themselves, and what they say. */
function findHeldTour(): string | undefined {
  const { pageId } = ApplicationStore.getCurrentPageInfo();
  const isPlaying = TourStore.getActiveTourId(pageId) !== undefined && !TourStore.isActiveTourPaused(pageId);
  const isWatched = !ApplicationStore.isAppPaused() && !PanelStore.getState().isHeld;
  const isHeld = isPlaying && isWatched && isInUse(pageId) && !HostDeviceStore.getAudioCaptureActive();
  return isHeld ? pageId : undefined;
}

function clearWhenLeft(groupId: string): () => void {
  const timer = new IdleTimer(PATIENCE, { onIdle: () => clearTheWay(groupId), onActive: noop });
  const stopListening = listenToActivity(() => timer.noteActivity());
  return () => {
    stopListening();
    timer.stop();
  };
}
