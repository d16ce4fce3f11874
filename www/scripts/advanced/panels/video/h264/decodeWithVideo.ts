import { decodeH264, NalType, splitUnits, typeOf } from '@brinmoor/renderer/h264';
import type { Decode, Decoding } from './Decoding';

/** Decodes with a video element behind the canvas, which browsers also have on pages over plain HTTP. */
export function decodeWithVideo({ signal, canvas, frameRate, show, fail }: Decoding): Decode {
  const add = (video: HTMLVideoElement) => {
    video.className = 'decoder';
    canvas.before(video);
  };
  const receive = decodeH264({
    signal,
    source: { fps: frameRate },
    screen: { add, showEarly() {}, keepPictureOf() {}, isGone: true },
    show,
    fail,
  });
  return ({ data, time }) => {
    const isIframe = splitUnits(data).some((unit) => typeOf(unit) === NalType.idrSlice);
    receive({ data, isIframe }, time);
  };
}
