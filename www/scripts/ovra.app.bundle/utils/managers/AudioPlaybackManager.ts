import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import { listenToPhone } from '../../host/listenToPhone';
import { appFlux } from '../../libs/appFlux';
import { AudioPlaybackController, type PlaybackReport } from '../../libs/audio/AudioPlaybackController';
import { listenToLockedSounds } from '../../libs/audio/lockedSounds';
import { isAndroid, isBrowser, isiOS } from '../../libs/device/device';
import { isUntouched } from '../../libs/device/isUntouched';
import { runLater } from '../../libs/flux/runLater';
import { followStores } from '../../libs/followStores';
import { formatString } from '../../libs/UiUtils';
import { UxConstants } from '../../libs/UxConstants';
import { getHeardGroupForPageType, PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import HostDeviceStore from '../../stores/HostDeviceStore';
import { getAudioDeviceKey } from '../../types/StoreUtils';
import { isSoundRefused } from '../audio/isSoundRefused';

const NOTICE_ID = 'audio-permission';

/** Milliseconds that a browser gets to let sound begin by itself. */
const PATIENCE = 500;

/** Tells the stores and the user how playing sound goes, and the player when nobody sees the page. */
export class AudioPlaybackManager {
  #hasAsked = false;
  #mayRing = false;
  #notice: number | undefined;
  readonly #life = new AbortController();
  readonly #unsubscribes = [
    AudioPlaybackController.listen((report) => this.#onReport(report)),
    followStores(() => this.#updateNotice()),
    listenToLockedSounds(() => this.#askAnew()),
    appFlux.listenTo(EventMonitoringActions.hearEvent, ({ device }) => device && this.#askAnew()),
  ];

  constructor() {
    HostDeviceActions.audioPlaybackSupported(AudioPlaybackController.isSupported());
    HostDeviceActions.audioPlaybackRequiresUserInteraction(AudioPlaybackController.isLocked());
    const { signal } = this.#life;
    document.addEventListener('visibilitychange', this.#followVisibility, { signal });
    this.#followVisibility();
    // Also while something is shared, which is no pause for the rest of the application: the phone may go into a pocket then.
    listenToPhone('pause', () => AudioPlaybackController.pause('hidden'), { signal });
    listenToPhone('resume', () => AudioPlaybackController.resume('hidden'), { signal });
  }

  cleanup(): void {
    this.#life.abort();
    for (const unsubscribe of this.#unsubscribes) unsubscribe();
    clearTimeout(this.#notice);
    AudioPlaybackController.cleanup();
  }

  readonly #followVisibility = () => {
    this.#hasAsked &&= document.hidden; // whoever brings the page to the front can answer
    this.#updateNotice();
    if (isiOS() || isAndroid()) return; // a phone says so itself
    if (document.hidden) AudioPlaybackController.pause('hidden');
    else AudioPlaybackController.resume('hidden');
  };

  /** It may come within a dispatch. */
  #onReport(report: PlaybackReport): void {
    if (report.kind === 'output') {
      HostDeviceActions.audioPlaybackRequiresUserInteraction.defer(report.state === 'locked');
      HostDeviceActions.audioPlaybackInterrupted.defer(report.state === 'interrupted');
      return;
    }
    const { kind, device } = report;
    const key = getAudioDeviceKey(device);
    const isSilent = kind !== 'sounding';
    const isKnown = HostDeviceStore.hasFailed(device); // the user has been told: a tour comes round to it for weeks
    if (isSilent !== isKnown) HostDeviceActions.noteSilence.defer({ device, isSilent });
    const isGivenUp = kind === 'unplayable';
    if (isGivenUp) runLater(noteEnd);
    // A log-in that has ended is otherwise noticed only by the next check of the session.
    if (kind === 'failing') ServerActions.checkSession.defer(device.server);
    const hasJustAsked = navigator.userActivation?.isActive;
    if (!isSilent || (isKnown && !hasJustAsked)) return;
    if (isGivenUp) tell(KZ._('{0} can not be listened to.'), device);
    else if (!isBeingTold(key)) tell(KZ._('No sound from {0}. Trying again.'), device, key);
  }

  /** Asks for the permission to play as long as sound is wanted and locked, and somebody can see the question. */
  #updateNotice(): void {
    const couldRing = this.#mayRing;
    this.#mayRing = mayRing();
    if (this.#mayRing && !couldRing) AudioPlaybackController.unlock(); // only an attempt tells whether it is locked
    const isWanted = this.#mayRing || HostDeviceStore.getAudioPlaybackActive();
    if (isWanted && HostDeviceStore.isSoundLocked() && !document.hidden) {
      this.#notice ??= window.setTimeout(this.#showNotice, PATIENCE);
    } else if (this.#notice !== undefined) {
      clearTimeout(this.#notice);
      this.#notice = undefined;
      ApplicationActions.deleteSnackbar(NOTICE_ID);
    }
  }

  /** An alarm that can't be heard may call somebody who can answer. */
  #askAnew(): void {
    if (!this.#mayRing || isBeingTold(NOTICE_ID)) return;
    clearTimeout(this.#notice);
    this.#notice = undefined;
    this.#hasAsked = false;
    this.#updateNotice();
  }

  readonly #showNotice = () => {
    // A tour comes round to its sound for weeks. As long as nobody touches the page, nobody is there to answer.
    if (this.#hasAsked && isUntouched()) return;
    this.#hasAsked = true;
    const groupId = getHeardGroupForPageType(ApplicationStore.getCurrentPageInfo().pageId);
    ApplicationActions.setSnackbar({
      id: NOTICE_ID,
      message: KZ._('Permission required to play audio'),
      timeout: UxConstants.timeout.slowest,
      timeoutCallback: () => {
        // A search would want its sound again at once, and the user be asked for ever. It is heard after the next tap.
        if (groupId === PanelGroupTypes.search || !isSoundRefused()) return;
        PanelActions.refuseAudioInput(groupId);
        HostDeviceActions.audioPlaybackActive({ active: false });
      },
      button: {
        text: KZ._('Enable Audio'),
        callback: () => {
          AudioPlaybackController.unlock();
          this.#notice = window.setTimeout(this.#showNotice, PATIENCE); // unless it has worked
        },
      },
    });
  };
}

/** Whether an event may be heard that nobody could be asked for in time. A phone plays the sounds of alarms by itself. */
function mayRing(): boolean {
  if (!isBrowser() || !EventMonitoringStore.getState().isPlaying) return false;
  const { Sound, Audio } = KZWEB2.EventMonitorLinkTargetTypes;
  const links = EventMonitoringStore.getActiveProfile()?.events ?? [];
  return links.some(({ target }) => target?.type === Sound || target?.type === Audio);
}

/** What plays by now may be another device. */
function noteEnd(): void {
  const isOver = !AudioPlaybackController.activeRequest && HostDeviceStore.getAudioPlaybackActive();
  if (isOver) HostDeviceActions.audioPlaybackActive({ active: false });
}

/** A reconnection begins to listen anew, and fails anew, while the user still reads of the first time. */
const isBeingTold = (id: string): boolean =>
  ApplicationStore.getState().snackbars.some((snackbar) => snackbar.id === id);

function tell(text: string, { name }: KZWEB2.AudioDevice, id?: string): void {
  ApplicationActions.setSnackbar.defer({
    id,
    message: formatString(text, [name]),
    timeout: UxConstants.timeout.slow,
  });
}
