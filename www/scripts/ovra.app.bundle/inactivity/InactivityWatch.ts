import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import { followStores } from '../libs/followStores';
import { IDLE_COUNTDOWN_DURATION } from '../libs/UxConstants';
import ApplicationStore from '../stores/ApplicationStore';
import { showsSearch } from '../stores/application/pages';
import PanelStore from '../stores/PanelStore';
import { tourSuspension } from '../utils/managers/suspensions';
import { IdleTimer } from './IdleTimer';
import { listenToActivity } from './listenToActivity';
import { swallowInput } from './swallowInput';

/** Who searches the recordings watches for long without a touch. Live video may lie over a search. */
const isLiveVideoPlaying = () =>
  PanelStore.isPlaybackActive() && !showsSearch(ApplicationStore.getCurrentPageInfo().pageId);

const isNoticeShown = () =>
  ApplicationStore.getInactivityCountdownState() || ApplicationStore.getInactivityDialogState();

const showCountdown = () => ApplicationActions.showInactivityTimeoutCountdown(true);
const hideCountdown = () => ApplicationActions.showInactivityTimeoutCountdown(false);

/** Gives the way back. */
function stopStreams(): () => void {
  tourSuspension.suspend('idle');
  PanelActions.holdPlayback(true);
  hideCountdown();
  ApplicationActions.showInactivityTimeoutDialog(true);

  return () => {
    PanelActions.holdPlayback(false);
    ApplicationActions.showInactivityTimeoutDialog(false);
    tourSuspension.release('idle');
  };
}

/** From its creation until it is stopped: warns a user who does nothing, then stops live video until the next activity. */
export class InactivityWatch {
  readonly #countdown: IdleTimer;
  readonly #disconnect: IdleTimer;
  readonly #stopListening: () => void;
  #undoStop: (() => void) | undefined;
  #endWait: (() => void) | undefined;

  /** @param timeout in milliseconds, no shorter than the countdown */
  constructor(timeout: number) {
    this.#countdown = new IdleTimer(timeout - IDLE_COUNTDOWN_DURATION, {
      onIdle: () => (isLiveVideoPlaying() ? showCountdown() : this.#waitForVideo()),
      onActive: () => this.#endWarning(),
    });
    this.#disconnect = new IdleTimer(timeout, {
      onIdle: () => {
        if (isLiveVideoPlaying()) this.#undoStop = stopStreams();
        else this.#waitForVideo();
      },
      onActive: () => this.#restoreStreams(),
    });
    this.#stopListening = listenToActivity((event) => {
      if (isNoticeShown()) swallowInput(event);
      this.#countAnew();
    });
  }

  /** Applies from the next activity. */
  changeTimeout(timeout: number): void {
    this.#countdown.period = timeout - IDLE_COUNTDOWN_DURATION;
    this.#disconnect.period = timeout;
  }

  /** Leaves nothing stopped or shown, since nobody would listen for the activity that ends it. */
  stop(): void {
    this.#stopListening();
    this.#countdown.stop();
    this.#disconnect.stop();
    this.#endWarning();
    this.#restoreStreams();
  }

  #countAnew(): void {
    this.#countdown.noteActivity();
    this.#disconnect.noteActivity();
  }

  /** Some begins without the user, as when a recorder comes back at night. It gets a period of its own, with its countdown. */
  #waitForVideo(): void {
    this.#endWait ??= followStores(() => {
      if (isLiveVideoPlaying()) this.#countAnew();
    });
  }

  #endWarning(): void {
    hideCountdown();
    this.#endWait?.();
    this.#endWait = undefined;
  }

  #restoreStreams(): void {
    this.#undoStop?.();
    this.#undoStop = undefined;
  }
}
