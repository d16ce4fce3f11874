import ApplicationActions from '../../actions/ApplicationActions';
import { appFlux } from '../../libs/appFlux';

/** Will own the microphone while the user talks. So far it only knows when talking has to end. */
class CaptureController {
  #unsubscribe: (() => void) | undefined;

  init(): void {
    this.#unsubscribe ??= appFlux.listenTo(ApplicationActions.resetAllData, () => this.reset());
  }

  cleanup(): void {
    this.#unsubscribe?.();
    this.#unsubscribe = undefined;
    this.stopAudioCapture();
  }

  /** Runs within the dispatch of a reset of all data. */
  reset(): void {
    this.stopAudioCapture();
  }

  stopAudioCapture(): void {
    // Nothing is captured yet, so there is nothing to end.
  }
}

export const AudioCaptureController = new CaptureController();
