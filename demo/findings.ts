/*
 * Turns what is recorded of some cameras and microphones within a span into the reply to a search.
 * Each device's recordings become clips with UTC times, and their frames are summed per device,
 * then over all devices of a kind. Video is gathered before sound.
 */
import { sumBy } from 'es-toolkit';
import { toUtcText } from './dates';
import { frameAt } from './frameTimes';
import type { Span } from './pictures/motion';
import { recordingsOf } from './recordings';
import type { AudioDevice, Camera, Recorder } from './site/records';
import { framesIn, SAMPLES_PER_FRAME } from './sound/recordedSound';

/** What a search finds, as its reply tells it. */
export async function describeFindings(
  cameras: readonly Camera[],
  microphones: readonly AudioDevice[],
  recorder: Recorder,
  span: Span,
) {
  const video = await Promise.all(
    cameras.map(async (camera) => describeVideo(camera, await recordingsOf(camera, recorder, span))),
  );
  const audioInfo = await Promise.all(
    microphones.map(async (device) => describeAudio(device, await recordingsOf(device, recorder, span))),
  );
  const frames = sumBy(video, (found) => found.frames);
  // The frame counts per camera served the sum only and are dropped here. `audioInfo` is missing
  // when no microphone was asked for; one without recordings still gets an entry, with 0 frames.
  return {
    start_time: toUtcText(span.start),
    end_time: toUtcText(span.end),
    frames,
    frameCounts: { video: frames, audio: sumBy(audioInfo, (found) => found.frames) },
    videoInfo: video.map(({ deviceId, clips }) => ({ deviceId, clips })),
    ...(audioInfo.length > 0 && { audioInfo }),
  };
}

const describeClip = ({ start, end }: Span) => ({ startTime: toUtcText(start), endTime: toUtcText(end) });

/**
 * The frame at a clip's end isn't counted: at 25 frames per second, 0 to 1010 ms gives 25 - 0 =
 * 25, and 1010 to 2000 ms gives 50 - 25 = 25.
 */
const describeVideo = ({ id, frameRate }: Camera, spans: Span[]) => ({
  deviceId: `${id}`,
  frames: sumBy(spans, ({ start, end }) => frameAt(end, frameRate) - frameAt(start, frameRate)),
  clips: spans.map(describeClip),
});

function describeAudio({ id, format, frequency }: AudioDevice, spans: Span[]) {
  const audioClips = spans.map((span) => ({
    ...describeClip(span),
    format,
    frequency,
    frames: framesIn(span, frequency),
    samplesPerFrame: SAMPLES_PER_FRAME,
  }));
  return { deviceId: `${id}`, frames: sumBy(audioClips, ({ frames }) => frames), audioClips };
}
