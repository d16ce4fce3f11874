import type * as KZWEB2 from '../../../api-v2';
import HostDeviceActions from '../../actions/HostDeviceActions';
import ServerActions from '../../actions/ServerActions';
import { AudioPlaybackController } from '../../libs/audio/AudioPlaybackController';
import { type MicrophoneFailure, openMicrophone } from '../../libs/audio/openMicrophone';
import type { SpeechProblem } from '../../libs/audio/Speech';
import { tellTalkingProblem } from './tellTalkingProblem';
import { watchTalkingEnd } from './watchTalkingEnd';
import { whenLoginHolds } from './whenLoginHolds';

/** Opens the microphone while the user holds a button to talk, and at no other time. */
class CaptureController {
  /** Each press has its own, so that whatever comes late for one can't reach the next. */
  #press: AbortController | undefined;

  /**
   * To be called within the user's press.
   * @param device hears what the user says
   */
  startAudioCapture(device: KZWEB2.AudioDevice): void {
    this.stopAudioCapture();
    this.#press = this.#talkTo(device);
  }

  stopAudioCapture(): void {
    this.#press?.abort();
    this.#press = undefined;
  }

  #talkTo(device: KZWEB2.AudioDevice): AbortController {
    const press = new AbortController();
    const { signal } = press;
    const fail = (problem: MicrophoneFailure | SpeechProblem) => {
      if (problem !== 'lossy' && problem !== 'unheard') press.abort(); // the rest may still be heard
      // A log-in that has ended is otherwise noticed only by the next check of the session.
      if (problem === 'rejected') ServerActions.checkSession.defer(device.server);
      tellTalkingProblem(problem, device);
    };
    if (!device.enabled || !(device.frequency > 0)) {
      fail('rejected');
      return press;
    }

    // Its code comes with the first press. What is said until then waits for it, and for a log-in that is being made anew.
    const speech = Promise.all([import('../../libs/audio/Speech'), whenLoginHolds(device.server)]).then(
      ([{ Speech }, isInTime]) => {
        if (isInTime) return new Speech(device, fail);
        press.abort();
        fail('unheard');
        return undefined;
      },
      () => void fail('rejected'),
    );
    openMicrophone({
      frequency: device.frequency,
      onSamples: (samples, rate) => void speech.then((words) => words?.add(samples, rate)),
      onFailure: fail,
      signal,
    });
    AudioPlaybackController.pause('talking');
    HostDeviceActions.audioCaptureActive.defer(true);
    const stopWatching = watchTalkingEnd(device, () => press.abort());
    signal.addEventListener('abort', () => {
      stopWatching();
      void speech.then((words) => words?.finish());
      HostDeviceActions.audioCaptureActive.defer(false);
      AudioPlaybackController.resume('talking');
    });
    return press;
  }
}

export const AudioCaptureController = new CaptureController();
