/*
 * Derives from the chosen option and the playback state whether the phone should be kept awake,
 * and asks the phone for that. The last inputs are remembered, so that the phone and the log hear
 * of a change in the outcome and not of every change in a store. Coming back from a pause repeats
 * the request, and unmounting gives the lock back.
 */
import { noop } from 'es-toolkit';
import { useEffect } from 'react';
import ApplicationActions from '../actions/ApplicationActions';
import { getPhoneShell } from '../host/phoneShell';
import { appFlux } from '../libs/appFlux';
import { followStores } from '../libs/followStores';
import { Logger } from '../libs/Logger';
import { stateContainer } from '../stores/container';
import {
  getPreventSleepOption,
  PreventSleepOption,
  type PreventSleepOptionType,
} from '../stores/container/settings';
import PanelStore from '../stores/PanelStore';

const logger = Logger.getLogger('SleepMonitor');

type Inputs = { option: PreventSleepOptionType; isPlaybackActive: boolean };

/** Keeps the screen awake never, while video plays, or always, as the user has chosen. Draws nothing. */
export function SleepMonitor() {
  useEffect(followSleepOption, []);
  return null;
}

function followSleepOption(): () => void {
  // Undefined until the first look, which counts as no lock wanted. So a start that needs none
  // logs nothing and releases nothing.
  let last: Inputs | undefined;
  const unfollow = followStores(() => {
    const before = last;
    last = {
      option: getPreventSleepOption(stateContainer.getState()),
      isPlaybackActive: PanelStore.isPlaybackActive(),
    };
    // Inputs may change without a change in the outcome: with noSleep, video that starts or stops
    // ends here.
    if (isLockWanted(last) === isLockWanted(before)) return;
    logger.info(explainChange(before, last));
    keepAwake(isLockWanted(last));
  });

  // The phone may have refused it, as while the application was coming up behind another one.
  const unlisten = appFlux.listenTo(ApplicationActions.setRunState, (isPaused) => {
    if (!isPaused && isLockWanted(last)) keepAwake(true);
  });

  return () => {
    unfollow();
    unlisten();
    // Releases only what was wanted at the end; there is nothing to give back otherwise.
    if (isLockWanted(last)) keepAwake(false);
  };
}

const isLockWanted = (inputs?: Inputs): boolean =>
  inputs?.option === PreventSleepOption.noSleep ||
  (inputs?.option === PreventSleepOption.noSleepOnVideo && inputs.isPlaybackActive);

/**
 * Relies on being called just when the outcome has flipped. So without earlier inputs the lock is
 * wanted now, and with an unchanged option it must be the playback that has changed.
 */
function explainChange(before: Inputs | undefined, now: Inputs): string {
  const isAlways = now.option === PreventSleepOption.noSleep;
  if (!before) {
    return isAlways ? 'startup: disable in-app sleep' : 'startup: video is active, disable in-app sleep';
  }
  if (before.option === now.option) {
    return now.isPlaybackActive
      ? 'video has become active, disable in-app sleep'
      : 'video has become inactive, enable in-app sleep';
  }
  if (!isLockWanted(now)) return 'enable in-app sleep';
  return isAlways
    ? 'disable in-app sleep'
    : 'option has switched to conditional while video active, disable in-app sleep';
}

function keepAwake(isAwake: boolean): void {
  const wakeLock = getPhoneShell()?.wakeLock;
  // Outside a phone shell, or with one that has no wake lock, there is no request and nothing
  // happens.
  const request = isAwake ? wakeLock?.acquire() : wakeLock?.release();
  request?.catch(noop); // the phone refuses when the lock is as asked already
}
