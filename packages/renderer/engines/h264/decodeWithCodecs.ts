import { completeSps } from './completeSps';
import type { FrameReceiver, H264Task } from './decodeH264';
import { Intake } from './Intake';
import { codecOf, join, type Segment } from './mp4';
import { NalType, typeOf } from './nalUnits';
import type { CodedFrame } from './Unpacker';

/** When so many frames wait for the decoder, it never gets through them in time: it goes on with the next IDR frame. */
const MOST_WAITING = 15;

const START_CODE = [0, 0, 0, 1];

/** What the decoding needs of a task, so that others than engines can have it. */
export type CodecsTask = Pick<H264Task, 'source' | 'signal' | 'fail'> & {
  /** The newest picture, no more often than the screen can show one. It is the decoder's own, and soon gone. */
  show(picture: VideoFrame, time: number): void;
};

/** Decodes live H.264 with the browser's codecs, which only secure pages have. No element has to play for that. */
export function decodeWithCodecs({ source, signal, show, fail }: CodecsTask): FrameReceiver {
  const intake = new Intake(source);
  let configured: string | undefined;
  let isSkipping = true;
  let picture: VideoFrame | undefined;
  let animationFrame: number | undefined;

  const draw = () => {
    animationFrame = undefined;
    if (!picture) return;
    const time = picture.timestamp / 1000;
    if (!intake.isTooLate(time)) show(picture, time);
    picture.close();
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

  const decode = (frame: CodedFrame, time: number, depth: number) => {
    if (frame.isIdr) isSkipping = false;
    else if (decoder.decodeQueueSize > MOST_WAITING) isSkipping = true;
    if (isSkipping) return;
    const codec = codecOf(frame.parameters);
    if (frame.isIdr && codec !== configured) {
      configured = codec;
      decoder.configure({ codec, optimizeForLatency: true });
    }
    const type = frame.isIdr ? 'key' : 'delta';
    decoder.decode(new EncodedVideoChunk({ type, timestamp: time * 1000, data: write(frame, depth) }));
  };

  return (received, receivedTime) => {
    for (const { frames, times, depth } of intake.take(received, receivedTime)) {
      if (decoder.state === 'closed') return;
      for (const frame of frames) decode(frame, times[frame.turn] ?? frame.time, depth);
    }
  };
}

/** A frame as a decoder takes it from a stream. Each key frame brings the parameters, whenever the camera has sent them. */
function write({ units, parameters, isKey }: CodedFrame, depth: number): Segment {
  const isParameter = (unit: Uint8Array) => [NalType.sps, NalType.pps].some((type) => type === typeOf(unit));
  const all = isKey
    ? [completeSps(parameters.sps, depth), ...parameters.pps, ...units.filter((unit) => !isParameter(unit))]
    : units;
  return join(all.flatMap((unit) => [START_CODE, unit]));
}
