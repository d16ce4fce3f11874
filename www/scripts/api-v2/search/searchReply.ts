/*
 * Turns the reply to a search request into a `Search`. The record readers below fix which members
 * are taken and which of them an entry can't do without; `readSearch` runs them and pairs each
 * entry with one of the inputs asked for. The older text form first passes through
 * `readOlderReply`, which uses the same member names, so that one reader serves both.
 */
import {
  idOf,
  listOf,
  needed,
  numberOf,
  type Read,
  readText,
  recordOf,
  type Sent,
  timeOf,
} from '../request/reading';
import { findById } from '../server/find';
import { type RecordedInput, splitInputs } from '../server/inputs';
import {
  type AudioDevice,
  type Camera,
  Search,
  SearchAudioClipInfo,
  SearchAudioInfo,
  SearchFrameCounts,
  SearchVideoClipInfo,
  SearchVideoInfo,
} from '../video';

/**
 * A clip without a readable start or end is left out of its list, and the clips beside it stay.
 */
const clipMembers = { startTime: needed(timeOf), endTime: needed(timeOf) };

const videoRecord = recordOf({ deviceId: idOf, clips: listOf(recordOf(clipMembers)) });

const audioRecord = recordOf({
  deviceId: idOf,
  frames: numberOf,
  audioClips: listOf(
    recordOf({
      ...clipMembers,
      format: numberOf,
      frequency: numberOf,
      frames: numberOf,
      samplesPerFrame: numberOf,
    }),
  ),
});

const searchRecord = recordOf({
  start_time: timeOf,
  end_time: timeOf,
  frames: numberOf,
  frameCounts: recordOf({ video: numberOf, audio: numberOf }),
  audioInfo: listOf(audioRecord),
  videoInfo: listOf(videoRecord),
});

export function readSearch(reply: Sent, inputs: readonly RecordedInput[]): Search {
  const { start_time, end_time, frames, frameCounts, audioInfo, videoInfo } = needed(searchRecord)(reply);
  const { cameras, audioInputs } = splitInputs(inputs);
  // Counts by kind win over the single number. Lists that are missing stay undefined, which
  // differs from a list that is empty.
  return new Search(
    readText(reply, 'search_id'),
    inputs,
    start_time,
    end_time,
    frameCounts ? new SearchFrameCounts(frameCounts.video, frameCounts.audio) : frames,
    audioInfo?.map((info) => readAudio(info, audioInputs)),
    videoInfo?.map((info) => readVideo(info, cameras)),
  );
}

function readAudio(
  { deviceId, frames, audioClips }: Read<typeof audioRecord>,
  inputs: readonly AudioDevice[],
) {
  const clips = audioClips?.map(
    ({ startTime, endTime, format, frequency, frames, samplesPerFrame }) =>
      new SearchAudioClipInfo(startTime, endTime, format, frequency, frames, samplesPerFrame),
  );
  return new SearchAudioInfo(findById(inputs, deviceId), clips, frames);
}

const readVideo = ({ deviceId, clips }: Read<typeof videoRecord>, cameras: readonly Camera[]) =>
  new SearchVideoInfo(
    findById(cameras, deviceId),
    clips?.map(({ startTime, endTime }) => new SearchVideoClipInfo(startTime, endTime)),
  );

/**
 * Older web services answer "frames=120&search_id=9". Any other text, such as the one with which they fail, is no
 * reply.
 */
export function readOlderReply(text: string): Sent | undefined {
  // Only parts with exactly one "=" count: `odd` and `end=a=b` are both dropped.
  const pairs = text.split('&').filter((part) => part.split('=').length === 2);
  // The id and the frame count are taken as written, while the times need decoding: `12%3A00` has
  // to become `12:00` before it can be read as a date.
  const written = Object.fromEntries(pairs.map((pair) => pair.split('=')));
  const decoded = Object.fromEntries(new URLSearchParams(pairs.join('&')));
  const reply = {
    search_id: written.search_id,
    frames: written.frames,
    start_time: decoded.start,
    end_time: decoded.end,
  };
  // One filled member is enough. `frames=0` counts too, since "0" is still a text here and not a
  // number.
  return Object.values(reply).some(Boolean) ? reply : undefined;
}
