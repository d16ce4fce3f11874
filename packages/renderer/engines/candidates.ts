import type { GroupKind } from '../groups/Group';
import type { Source } from '../Source';
import type { EngineId, Play } from './Engine';
import { hasMediaSource } from './h264/MediaBuffer';
import { playH264 } from './h264/playH264';
import { playPolledJpeg } from './jpeg/playPolledJpeg';
import { playStreamedJpeg } from './jpeg/playStreamedJpeg';

type Engine = { group: GroupKind; type: Source['type']; scheme: RegExp; play: Play; canRun?: () => boolean };

/** A source, and what will play it. The source gives way to one that knows more of the same recording. */
export type Candidate = { source: Source; readonly engineId: EngineId; readonly play: Play };

const HTTP = /^https?:/i;
const SOCKET = /^wss?:/i;
const JPEG = 'video/x-kzws-JPEG';

/** Live video comes first, so what plays recordings is loaded with the first of them. */
const late =
  (load: () => Promise<Play>): Play =>
  async (task) => {
    const play = await load();
    if (!task.signal.aborted) await play(task);
  };

const engines: Readonly<Record<EngineId, Engine>> = {
  'live/x-kzws-H264/websocket-mse': {
    group: 'live',
    type: 'video/x-kzws-H264',
    scheme: SOCKET,
    play: playH264,
    canRun: hasMediaSource,
  },
  'live/x-kzws-JPEG/http-polling': { group: 'live', type: JPEG, scheme: HTTP, play: playPolledJpeg },
  'live/x-kzws-JPEG/websocket': { group: 'live', type: JPEG, scheme: SOCKET, play: playStreamedJpeg },
  'search/x-kzsv-MP4/html5-video': {
    group: 'recorded',
    type: 'application/x-kzsv-MP4',
    scheme: HTTP,
    play: late(async () => (await import('./video/playClips')).playClips),
  },
  'search/x-kzws-JPEG/http-polling-client': {
    group: 'recorded',
    type: JPEG,
    scheme: HTTP,
    play: late(async () => (await import('./jpeg/playRecordedJpeg')).playRecordedJpeg),
  },
  // The recorder's search moves by itself, so its frames are fetched as live ones are.
  'search/x-kzws-JPEG/http-polling-server': {
    group: 'legacy',
    type: JPEG,
    scheme: HTTP,
    play: playPolledJpeg,
  },
};

/** The sources that one of the enabled engines can play in a group of this kind, in their order. */
export function findCandidates(
  sources: readonly Source[],
  enabled: readonly EngineId[],
  kind: GroupKind,
): Candidate[] {
  return sources.flatMap((source) => {
    const engineId = enabled.find((id) => canPlay(engines[id], source, kind));
    return engineId ? { source, engineId, play: engines[engineId].play } : [];
  });
}

const STREAM_FIELDS = ['key', 'type', 'src', 'fps', 'width', 'height', 'quality', 'userdata'] as const;

/**
 * Whether what is played of one list may go on with another: that knows more of the same recordings, or has some of the same live
 * streams.
 */
export function goesOnWith(
  one: readonly Source[] | null | undefined,
  other: readonly Source[] | null | undefined,
): boolean {
  if (!one || !other) return one === other;
  const isLive = [...one, ...other].every(({ ranges }) => !ranges);
  if (isLive) return one.some(({ src }) => other.some((source) => source.src === src));
  const isSameRecording = (source: Source, index: number) =>
    STREAM_FIELDS.every((field) => source[field] === other[index]?.[field]);
  return one.length === other.length && one.every(isSameRecording);
}

const canPlay = ({ group, type, scheme, canRun }: Engine, source: Source, kind: GroupKind): boolean =>
  group === kind && type === source.type && scheme.test(source.src) && (canRun?.() ?? true);
