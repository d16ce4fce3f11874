import { audioOutputStreamFormatTypes } from '../head/mediaTypes';
import { answerOf, readAnswer } from '../request/sendCommand';
import type { AudioDevice } from '../video';

/** Milliseconds in which speech begins to leave, or never: a speaker that talks much later frightens people. */
const PATIENCE = 2000;

/** Milliseconds in which nothing more leaves and no answer comes, after which it counts as lost: its connection must be dead. */
const ANSWER_PATIENCE = 5000;

/** `lost`: it was given up, or something in between has taken it, so it has hardly been heard. */
export type SpeechOutcome = 'accepted' | 'refused' | 'lost';

/**
 * Posts a piece of speech, and never repeats it.
 *
 * @param samples of 16 bits with a sign, the lower byte first
 * @param onEnd called once
 * @param onSent called when the last of it has left, and only the answer is missing
 */
export function sendSpeech(
  device: AudioDevice,
  samples: Uint8Array<ArrayBuffer>,
  onEnd: (outcome: SpeechOutcome) => void,
  onSent?: () => void,
): void {
  // The only kind of request that tells whether it still waits for a connection.
  const request = new XMLHttpRequest();
  const giveUpAfter = (patience: number) => setTimeout(() => request.abort(), patience);
  let timer = giveUpAfter(PATIENCE);
  request.open('POST', device.getAudioOutput(audioOutputStreamFormatTypes.raw));
  request.setRequestHeader('Content-Type', 'application/octet-stream');
  request.upload.onprogress = ({ loaded }) => {
    if (loaded === 0) return;
    clearTimeout(timer);
    timer = giveUpAfter(ANSWER_PATIENCE);
  };
  request.upload.onload = () => onSent?.();
  request.onloadend = () => {
    clearTimeout(timer);
    onEnd(readOutcome(request));
  };
  request.send(samples);
}

function readOutcome({ status, responseText }: XMLHttpRequest): SpeechOutcome {
  const answer = status >= 200 && status < 300 ? readAnswer(responseText) : answerOf(status);
  return answer === 'unanswered' ? 'lost' : answer;
}
