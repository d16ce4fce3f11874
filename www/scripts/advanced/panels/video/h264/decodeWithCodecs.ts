import { NalType, splitUnits, typeOf } from '@brinmoor/renderer/h264';
import type { Decode, Decoding } from './Decoding';

/** When so many frames wait for the decoder, it never gets through them in time: it goes on with the next key frame. */
const MOST_WAITING = 15;

/** Decodes with the browser's codecs, which only secure pages have. */
export function decodeWithCodecs({ signal, show, fail }: Decoding): Decode {
  let codec: string | undefined;
  let isSkipping = true;
  let picture: VideoFrame | undefined;
  let animationFrame: number | undefined;

  const draw = () => {
    animationFrame = undefined;
    if (picture) show(picture);
    picture?.close();
    picture = undefined;
  };
  const decoder = new VideoDecoder({
    output: (decoded) => {
      picture?.close();
      picture = decoded;
      animationFrame ??= requestAnimationFrame(draw);
    },
    error: fail,
  });
  signal.addEventListener('abort', () => {
    if (animationFrame !== undefined) cancelAnimationFrame(animationFrame);
    picture?.close();
    if (decoder.state !== 'closed') decoder.close();
  });

  return ({ data, time }) => {
    if (decoder.state === 'closed') return;
    const units = splitUnits(data);
    const parameters = units.find((unit) => typeOf(unit) === NalType.sps);
    const isKey = parameters !== undefined && units.some((unit) => typeOf(unit) === NalType.idrSlice);
    if (isKey) isSkipping = false;
    else if (decoder.decodeQueueSize > MOST_WAITING) isSkipping = true;
    if (isSkipping) return;
    const wanted = parameters && nameCodec(parameters);
    if (wanted && wanted !== codec) {
      codec = wanted;
      decoder.configure({ codec, optimizeForLatency: true });
    }
    decoder.decode(new EncodedVideoChunk({ type: isKey ? 'key' : 'delta', timestamp: time * 1000, data }));
  };
}

/** Profile, constraints and level, such as "avc1.42c01f". */
const nameCodec = (parameters: Uint8Array): string =>
  `avc1.${[...parameters.subarray(1, 4)].map((byte) => byte.toString(16).padStart(2, '0')).join('')}`;
