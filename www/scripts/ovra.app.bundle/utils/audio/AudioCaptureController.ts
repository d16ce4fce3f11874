import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import { appFlux } from '../../libs/appFlux';

/** Will own the microphone while the user talks. So far it only knows to whom, and when talking has to end. */
class CaptureController {
  #device: KZWEB2.AudioDevice | undefined;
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

  /** Chooses who hears what the user says. */
  setDevice(device: KZWEB2.AudioDevice): void {
    this.#device = device;
  }

  startAudioCapture(): void {
    if (!this.#device) return;
    // Nothing can be captured yet.
  }

  stopAudioCapture(): void {
    // Nothing is captured yet, so there is nothing to end.
  }
}

export const AudioCaptureController = new CaptureController();
