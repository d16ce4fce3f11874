import type { Span } from '../pictures/motion';
import type { AudioDevice, Recorder } from '../site/records';
import { framesIn, recordedSound, SAMPLES_PER_FRAME } from '../sound/recordedSound';

const HEAD = 44;
const SAMPLE = 2;

const lengthOf = ({ frequency }: AudioDevice, span: Span) =>
  framesIn(span, frequency) * SAMPLES_PER_FRAME * SAMPLE;

export const sizeOfSound = (device: AudioDevice, span: Span): number => HEAD + lengthOf(device, span);

/** What a microphone has recorded in a span, as a WAV file. What wasn't recorded is silence. */
export async function* writeSound(
  device: AudioDevice,
  recorder: Recorder,
  span: Span,
): AsyncGenerator<Uint8Array> {
  yield headOf(device.frequency, lengthOf(device, span));
  yield* recordedSound(device, recorder, span);
}

/** One channel of raw samples. */
function headOf(frequency: number, length: number): Buffer {
  const head = Buffer.alloc(HEAD);
  head.write('RIFF', 0);
  head.writeUInt32LE(HEAD - 8 + length, 4);
  head.write('WAVEfmt ', 8);
  head.writeUInt32LE(16, 16); // bytes of what follows about the samples
  head.writeUInt16LE(1, 20); // they are raw
  head.writeUInt16LE(1, 22);
  head.writeUInt32LE(frequency, 24);
  head.writeUInt32LE(frequency * SAMPLE, 28);
  head.writeUInt16LE(SAMPLE, 32);
  head.writeUInt16LE(8 * SAMPLE, 34);
  head.write('data', 36);
  head.writeUInt32LE(length, 40);
  return head;
}
