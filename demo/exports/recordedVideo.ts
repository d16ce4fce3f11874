import { setImmediate } from 'node:timers/promises';
import { memoize, sumBy } from 'es-toolkit';
import {
  AppendOnlyStreamTarget,
  EncodedPacket,
  EncodedVideoPacketSource,
  MovOutputFormat,
  Mp4OutputFormat,
  Output,
} from 'mediabunny';
import { type AccessUnit, accessUnitsOf, isSps } from '../clips/accessUnits';
import { readClip } from '../clips/clipFiles';
import { type ClipName, clips } from '../clips/clips';
import { frameAt, timeOfFrame } from '../frameTimes';
import type { Span } from '../pictures/motion';
import { h264Message } from '../streams/messages';

const FORMATS = { mp4: Mp4OutputFormat, mov: MovOutputFormat };

export type VideoFormat = keyof typeof FORMATS;

/** What a camera has recorded in a span, none of it outside of that. */
export type RecordedVideo = { clip: ClipName; recordings: readonly Span[]; span: Span };

/** Bytes that the recorded time of a frame takes, with its place in the file's tables. */
const FRAME_HEAD = 55;

const framesOf = memoize((clip: ClipName) => accessUnitsOf(readClip(clip)));

/** A frame in milliseconds since 1970: when it was taken, and from when to when it is seen. */
type Shown = { taken: number; from: number; to: number };

/** When the frames were taken. Each recording begins with one. */
function* timesOf({ clip, recordings }: RecordedVideo): Generator<number> {
  const { frameRate } = clips[clip];
  for (const { start, end } of recordings) {
    yield start;
    for (let frame = frameAt(start, frameRate) + 1; timeOfFrame(frame, frameRate) < end; frame++)
      yield timeOfFrame(frame, frameRate);
  }
}

/** Where nothing was recorded, the last frame stands; before the first recording, its first one. */
function* shownIn(video: RecordedVideo): Generator<Shown> {
  let last: Omit<Shown, 'to'> | undefined;
  for (const taken of timesOf(video)) {
    if (last) yield { ...last, to: taken };
    last = { taken, from: last ? taken : video.span.start };
  }
  if (last) yield { ...last, to: video.span.end };
}

/** How large its file gets, to about one byte in a hundred. */
export function sizeOfVideo({ clip, recordings }: RecordedVideo): number {
  const frames = framesOf(clip);
  const length = sumBy(frames, ({ nalUnits }) => sumBy(nalUnits, (nalUnit) => nalUnit.length));
  const seconds = sumBy(recordings, ({ start, end }) => (end - start) / 1000);
  return Math.ceil(seconds * clips[clip].frameRate * (length / frames.length + FRAME_HEAD));
}

/**
 * The clip of a camera, round and round, as its recordings: a file that plays for as long as the span lasts, and begins
 * with a key frame. Each frame carries its recorded time as in a live stream.
 */
export async function* writeVideo(video: RecordedVideo, format: VideoFormat): AsyncGenerator<Uint8Array> {
  const written: Uint8Array[] = [];
  const writable = new WritableStream<Uint8Array>({ write: (piece) => void written.push(piece) });
  const output = new Output({
    // Only a file in fragments can be sent before all of it is there.
    format: new FORMATS[format]({ fastStart: 'fragmented' }),
    target: new AppendOnlyStreamTarget(writable),
  });
  const source = new EncodedVideoPacketSource('avc');
  output.addVideoTrack(source);
  await output.start();

  const frames = framesOf(video.clip);
  const { width, height } = clips[video.clip];
  const meta = { decoderConfig: { codec: codecOf(frames), codedWidth: width, codedHeight: height } };
  let count = 0;
  for (const { taken, from, to } of shownIn(video)) {
    const frame = frames[count++ % frames.length];
    if (!frame) break;
    const type = frame.isKeyFrame ? 'key' : 'delta';
    const [place, duration] = [(from - video.span.start) / 1000, (to - from) / 1000];
    await source.add(new EncodedPacket(h264Message(frame, taken), type, place, duration), meta);
    if (written.length === 0) continue;
    yield* written.splice(0);
    await setImmediate(); // hours of it must not keep other clients waiting
  }
  await output.finalize();
  yield* written;
}

/** Such as "avc1.42c01f": the profile, its constraints and the level. */
function codecOf(frames: readonly AccessUnit[]): string {
  const sps = frames[0]?.nalUnits.find(isSps);
  if (!sps) throw new Error('The clip begins without a key frame.');
  return `avc1.${sps.toString('hex', 1, 4)}`;
}
