/*
 * Turns a problem with talking into a snackbar. Lost pieces get a message with a button to dismiss
 * it, while the other problems get one that says what to do or whom the words don't reach, and
 * that passes after a while.
 */
import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import type { MicrophoneFailure } from '../../libs/audio/openMicrophone';
import type { SpeechProblem } from '../../libs/audio/Speech';
import { isBrowser } from '../../libs/device/device';
import { runLater } from '../../libs/flux/runLater';
import { formatString } from '../../libs/UiUtils';
import { UxConstants } from '../../libs/UxConstants';
import ApplicationStore from '../../stores/ApplicationStore';

/** Tells the user why somebody doesn't hear what they say. */
export function tellTalkingProblem(
  problem: MicrophoneFailure | SpeechProblem,
  { name }: KZWEB2.AudioDevice,
): void {
  // Some of the speech does arrive here, so saying that the device isn't reached would be wrong.
  if (problem === 'lossy') {
    ApplicationActions.setSnackbar.defer({
      message: KZ._('Some transmitted audio is being lost due to poor network connectivity.'),
      button: { text: KZ._('Dismiss'), callback: () => undefined },
    });
    return;
  }
  const unheard = formatString(KZ._('What you say does not reach {0}.'), [name]);
  const messages = {
    refused: isBrowser()
      ? KZ._('To talk, allow this page to use the microphone in the settings of your browser.')
      : KZ._('To talk, allow this application to use the microphone in the settings of your phone.'),
    busy: KZ._('The microphone is in use elsewhere. Try again in a moment.'),
    missing: KZ._('No microphone was found.'),
    silent: unheard,
    unheard,
    rejected: unheard,
  };
  const message = messages[problem];
  // The comparison has to wait for this turn as well: of three refusals in a row, the second and
  // third then find the message of the first.
  runLater(() => {
    // Whoever tries again and again would else read it long after the last time.
    if (ApplicationStore.getActiveSnackbar()?.message === message) return;
    ApplicationActions.setSnackbar({ message, timeout: UxConstants.timeout.slow });
  });
}
