import { audioOutputStreamFormatTypes } from '../head/mediaTypes';
import { getRefusal } from '../request/call';
import type { Sent } from '../request/reading';
import { parseJson } from '../request/replyText';
import type { AudioDevice } from '../video';

/** Milliseconds after which speech is given up: a speaker that talks much later frightens people. */
const PATIENCE = 2000;

/** `lost`: it was given up, or the connection broke, so it has hardly been heard. */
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
  request.open('POST', device.getAudioOutput(audioOutputStreamFormatTypes.raw));
  request.setRequestHeader('Content-Type', 'application/octet-stream');
  request.timeout = PATIENCE;
  request.upload.onprogress = ({ loaded }) => {
    hasBegun ||= loaded > 0;
  };
  request.onloadend = () => onEnd(readOutcome(request));
  request.send(samples);
  return { hasBegun: () => hasBegun, giveUp: () => request.abort() };
}

function readOutcome({ status, responseText }: XMLHttpRequest): SpeechOutcome {
  if (status === 0) return 'lost';
  const reply = parseJson(responseText);
  const isRefused = typeof reply === 'object' && reply !== null && getRefusal(reply as Sent) !== undefined;
  return isRefused || status < 200 || status > 299 ? 'refused' : 'accepted';
}
