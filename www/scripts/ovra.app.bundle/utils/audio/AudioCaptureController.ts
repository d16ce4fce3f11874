import { steadyNow } from '@brinmoor/chain';
import type * as KZWEB2 from '../../../api-v2';
import HostDeviceActions from '../../actions/HostDeviceActions';
import ServerActions from '../../actions/ServerActions';
import { AudioPlaybackController } from '../../libs/audio/AudioPlaybackController';
import { type MicrophoneFailure, openMicrophone } from '../../libs/audio/openMicrophone';
import { Speech, type SpeechProblem } from '../../libs/audio/Speech';
import HostDeviceStore from '../../stores/HostDeviceStore';
import { tellTalkingProblem } from './tellTalkingProblem';
import { watchTalkingEnd } from './watchTalkingEnd';
import { whenLoginHolds } from './whenLoginHolds';

/** Milliseconds. Whoever presses for longer has said something. */
const SHORTEST_WORD = 500;

/** Why a press is over that nothing else has ended. */
const RELEASE = 'release';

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
    this.#press?.abort(RELEASE);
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

    const cutOff = () => {
      press.abort();
      fail('unheard');
    };
    const speech = new Speech(device, fail);
    const pressedAt = steadyNow();
    let microphone: 'awaited' | 'open' | 'heard' = 'awaited';
    void whenLoginHolds(device.server).then((isInTime) => (isInTime ? speech.begin() : cutOff()));
    openMicrophone({
      frequency: device.frequency,
      onOpen() {
        if (microphone === 'awaited') microphone = 'open'; // a phone may give sound before it says so
      },
      onSamples(samples, rate) {
        // What is said before that is lost.
        if (microphone !== 'heard') HostDeviceActions.audioCaptureActive.defer({ device, isActive: true });
        microphone = 'heard';
        speech.add(samples, rate);
      },
      onFailure: fail,
      signal,
    });
    AudioPlaybackController.pause('talking');
    const stopWatching = watchTalkingEnd(device, (end) => (end === 'left' ? press.abort() : cutOff()));
    signal.addEventListener('abort', () => {
      stopWatching();
      speech.finish();
      HostDeviceActions.audioCaptureActive.defer({ device, isActive: false });
      AudioPlaybackController.resume('talking');
      const isTooShort = steadyNow() - pressedAt <= SHORTEST_WORD;
      // Until it is open for the first time, the finger may have gone to answer whether it may be used.
      const isSilent = microphone === 'open' || (microphone === 'awaited' && HostDeviceStore.hasTalked());
      if (signal.reason === RELEASE && isSilent && !isTooShort) fail('silent');
    });
    return press;
  }
}

export const AudioCaptureController = new CaptureController();
