import { audioOutputStreamFormatTypes } from '../head/mediaTypes';
import { answerOf, readAnswer } from '../request/sendCommand';
import type { AudioDevice } from '../video';

/** Milliseconds in which speech begins to leave, or never: a speaker that talks much later frightens people. */
const PATIENCE = 2000;

/** Milliseconds without an answer after which what has left counts as lost: its connection must be dead. */
const ANSWER_PATIENCE = 5000;

/** `lost`: it was given up, or something in between has taken it, so it has hardly been heard. */
export type SpeechOutcome = 'accepted' | 'refused' | 'lost';

export type SpeechUpload = {
  /** Whether any of it has gone out. */
  hasBegun(): boolean;
  giveUp(): void;
};

/**
 * Posts a piece of speech, and never repeats it.
 *
 * @param samples of 16 bits with a sign, the lower byte first
 * @param onEnd called once
 */
export function sendSpeech(
  device: AudioDevice,
  samples: Uint8Array<ArrayBuffer>,
  onEnd: (outcome: SpeechOutcome) => void,
): SpeechUpload {
  // The only kind of request that tells whether it still waits for a connection.
  const request = new XMLHttpRequest();
  let hasBegun = false;
  const timer = setTimeout(() => hasBegun || request.abort(), PATIENCE);
  request.open('POST', device.getAudioOutput(audioOutputStreamFormatTypes.raw));
  request.setRequestHeader('Content-Type', 'application/octet-stream');
  request.timeout = ANSWER_PATIENCE;
  request.upload.onprogress = ({ loaded }) => {
    hasBegun ||= loaded > 0;
  };
  request.onloadend = () => {
    clearTimeout(timer);
    onEnd(readOutcome(request));
  };
  request.send(samples);
  return { hasBegun: () => hasBegun, giveUp: () => request.abort() };
}

function readOutcome({ status, responseText }: XMLHttpRequest): SpeechOutcome {
  const answer = status >= 200 && status < 300 ? readAnswer(responseText) : answerOf(status);
  return answer === 'unanswered' ? 'lost' : answer;
}
