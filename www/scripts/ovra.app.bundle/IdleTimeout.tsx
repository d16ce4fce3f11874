/*
 * Keeps an `InactivityWatch` running while `isArmed` holds: the effect starts it, and its cleanup
 * ends it.
 */
import { useEffect } from 'react';
import { InactivityWatch } from './inactivity/InactivityWatch';
import { IDLE_COUNTDOWN_DURATION } from './libs/UxConstants';
import { useStores } from './libs/useStores';
import SettingsStore from './stores/SettingsStore';
import StartupStore from './stores/StartupStore';

const MINUTE = 60_000;

const getTimeout = () => SettingsStore.getInactivityTimeout() * MINUTE;

/**
 * A setting of 0 minutes is shorter than the countdown and so counts as off.
 */
const isArmed = () =>
  SettingsStore.getInactivityTimeoutEnabled() &&
  StartupStore.isComplete() &&
  getTimeout() >= IDLE_COUNTDOWN_DURATION;

function watchInactivity(): () => void {
  const watch = new InactivityWatch(getTimeout());
  // A new time reaches the running watch this way, since the effect depends on `isWatching` alone.
  const stopFollowing = SettingsStore.listen(() => watch.changeTimeout(getTimeout()));
  return () => {
    stopFollowing();
    watch.stop();
  };
}

/** Disconnects live video that nobody seems to watch, where the user has asked for that. Draws nothing. */
export function IdleTimeout() {
  const isWatching = useStores(isArmed);
  useEffect(() => (isWatching ? watchInactivity() : undefined), [isWatching]);
  return null;
}
