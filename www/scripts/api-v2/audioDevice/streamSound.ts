import { audioInputStreamFormatTypes } from '../head/mediaTypes';
import type { AudioDevice } from '../video';
import { getListeningAddress, type Recording } from './listening';

/** Milliseconds without a byte after which a connection counts as broken. */
const PATIENCE = 10_000;

/** `ended`: the web service has closed the reply. `failed`: it has refused, or the connection broke or fell silent. */
export type SoundOutcome = 'ended' | 'failed' | 'stopped';

export type SoundListeners = {
  /** Whole samples of 16 bits with a sign, the lower byte first. */
  onSamples(bytes: Uint8Array): void;
  /** Comes once, after all samples. */
  onEnd(outcome: SoundOutcome): void;
};

/** Receives the sound of a device until the returned function is called. Throws when one can't listen to it. */
export function streamSound(
  device: AudioDevice,
  { onSamples, onEnd }: SoundListeners,
  recording: Recording = {},
): () => void {
  const address = getListeningAddress(device, audioInputStreamFormatTypes.raw, recording);
  const connection = new AbortController();
  const { signal } = connection;
  let outcome: SoundOutcome = 'ended';
  const give = (reason: SoundOutcome) => {
    if (signal.aborted) return;
    outcome = reason;
    connection.abort();
  };

  let patience: ReturnType<typeof setTimeout> | undefined;
  const waitOn = () => {
    clearTimeout(patience);
    patience = setTimeout(() => give('failed'), PATIENCE);
  };
  const receive = async () => {
    waitOn();
    const { ok, headers, body } = await fetch(address, { cache: 'no-store', signal });
    // A refusal may come with status 200, and must not be heard.
    if (!ok || !body || /json|html/i.test(headers.get('Content-Type') ?? '')) return give('failed');
    const reader = body.getReader();
    const cut = cutSamples();
    for (let { value } = await reader.read(); value && !signal.aborted; { value } = await reader.read()) {
      waitOn();
      const samples = cut(value);
      if (samples.length > 0) onSamples(samples);
    }
  };
  receive()
    .catch(() => give('failed'))
    .finally(() => {
      clearTimeout(patience);
      onEnd(outcome);
    });
  return () => give('stopped');
}

/** Pieces end anywhere. Half a sample waits for its other half. */
function cutSamples(): (piece: Uint8Array) => Uint8Array {
  let rest = new Uint8Array();
  return (piece) => {
    const bytes = rest.length > 0 ? new Uint8Array([...rest, ...piece]) : piece;
    const end = bytes.length - (bytes.length % 2);
    rest = bytes.slice(end);
    return bytes.subarray(0, end);
  };
}
