import type { ItemId } from '../ItemId';
import { listOf, timeOf } from '../request/call';
import { findById } from '../server/find';
import { type RecordedInput, splitInputs } from '../server/inputs';
import { IETF2Date } from '../util/dates';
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

type ClipReply = { startTime: string; endTime: string };

type VideoReply = { deviceId: ItemId; clips?: ClipReply[] };

type AudioReply = {
  deviceId: ItemId;
  frames?: number;
  audioClips?: (ClipReply & {
    format?: number;
    frequency?: number;
    frames?: number;
    samplesPerFrame?: number;
  })[];
};

export type SearchReply = {
  search_id?: ItemId;
  start_time?: string;
  end_time?: string;
  frames?: number | string;
  frameCounts?: { video?: number; audio?: number };
  audioInfo?: AudioReply[];
  videoInfo?: VideoReply[];
};

export function readSearch(reply: SearchReply, inputs: readonly RecordedInput[]): Search {
  const { search_id, start_time, end_time, frames, frameCounts, audioInfo, videoInfo } = reply;
  const { cameras, audioInputs } = splitInputs(inputs);
  return new Search(
    `${search_id ?? ''}`,
    inputs,
    IETF2Date(start_time) ?? undefined,
    IETF2Date(end_time) ?? undefined,
    frameCounts
      ? new SearchFrameCounts(frameCounts.video, frameCounts.audio)
      : Number.parseInt(`${frames}`, 10) || 0,
    audioInfo?.map((info) => readAudio(info, audioInputs)),
    videoInfo?.map((info) => readVideo(info, cameras)),
  );
}

function readAudio({ deviceId, frames, audioClips }: AudioReply, inputs: readonly AudioDevice[]) {
  const clips = listOf(audioClips).map(
    ({ startTime, endTime, format, frequency, frames, samplesPerFrame }) =>
      new SearchAudioClipInfo(timeOf(startTime), timeOf(endTime), format, frequency, frames, samplesPerFrame),
  );
  return new SearchAudioInfo(findById(inputs, deviceId), clips, frames);
}

const readVideo = ({ deviceId, clips }: VideoReply, cameras: readonly Camera[]) =>
  new SearchVideoInfo(
    findById(cameras, deviceId),
    listOf(clips).map(
      ({ startTime, endTime }) => new SearchVideoClipInfo(timeOf(startTime), timeOf(endTime)),
    ),
  );

/**
 * Older web services answer "frames=120&search_id=9". Any other text, such as the one with which they fail, is no
 * reply.
 */
export function readOlderReply(text: string): SearchReply | undefined {
  const pairs = text.split('&').filter((part) => part.split('=').length === 2);
  const written = Object.fromEntries(pairs.map((pair) => pair.split('=')));
  const decoded = Object.fromEntries(new URLSearchParams(pairs.join('&')));
  const reply: SearchReply = {
    search_id: written.search_id,
    frames: written.frames,
    start_time: decoded.start,
    end_time: decoded.end,
  };
  return Object.values(reply).some(Boolean) ? reply : undefined;
}
