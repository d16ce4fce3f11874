import { FLAG_ALARM, FLAG_FREE_RUN, FLAG_MOTION } from '../../www/scripts/api-v2/head/metadataFlags';
import { CLIP_DURATION, type ClipName } from '../clips/clips';
import type { Span } from '../pictures/motion';
import { writtenIn } from '../recordings';
import type { Site } from '../Site';
import type { Camera, Recorder } from '../site/records';
import type { ArchivedClip } from '../steering';
import { timelineOfVideo } from '../timelines';

/** The copy of a camera. The archive has an id of its own for it; `address` is what the recorder calls it. */
export type Copy = { id: string; address: string; camera: Camera; clip: ClipName; recorder: Recorder };

export type Clip = Required<Omit<ArchivedClip, 'metadata'>> & Pick<ArchivedClip, 'metadata'>;

const DAY = 24 * 3_600_000;

/** The archive keeps clips so many times longer than the recorder keeps its recordings. */
const LONGER = 2;

/** The oldest days, whose clips are in cold storage. */
const COLD_DAYS = 3;

const WARM = 1;
const COLD = 3;

/** The tiers whose clips have to be brought back before anyone can have them. */
export const isOutOfReach = ({ tier }: Clip): boolean => [COLD, 5].includes(tier);

/** Those of every camera that sends H.264, on the recorders that use the archive. */
export const copiesIn = ({ recorders }: Site): Copy[] => recorders.flatMap(copiesOf);

function copiesOf(recorder: Recorder): Copy[] {
  if (!recorder.copiesTo?.includes('cloud')) return [];
  const macAddress = recorder.macAddress.replaceAll('-', '').toLowerCase();
  return recorder.cameras.flatMap((camera) => {
    const { id, clip } = camera;
    return clip
      ? { id: `c-${recorder.id}-${id}`, address: `${macAddress}_${id}`, camera, clip, recorder }
      : [];
  });
}

/** The clips that reach into a span, in order. One is there once it is over and written. */
export async function clipsIn({ camera, recorder }: Copy, asked: Span): Promise<Clip[]> {
  const written = writtenIn({ start: 0, end: Number.POSITIVE_INFINITY }, recorder);
  const reachesIn = ({ start, end }: Span) => start < asked.end && end > asked.start && end <= written.end;
  if (camera.archivedClips) {
    return camera.archivedClips
      .map((clip) => ({ tier: WARM, type: 'none' as const, ...clip }))
      .filter(reachesIn);
  }
  const daysKept = LONGER * recorder.daysRecorded;
  // What the recorder misses, the camera has sent to the archive by itself.
  const kept = { ...recorder, daysRecorded: daysKept, gaps: undefined };
  const flags = new Map<number, number>();
  const grid = { start: gridTime(asked.start), end: gridTime(asked.end) + CLIP_DURATION };
  for (const stretch of await timelineOfVideo(camera, kept, grid)) {
    for (let start = gridTime(stretch.start); start < stretch.end; start += CLIP_DURATION)
      flags.set(start, (flags.get(start) ?? FLAG_FREE_RUN) | stretch.flags);
  }
  const coldUntil = Date.now() - (daysKept - COLD_DAYS) * DAY;
  return [...flags]
    .map(([start, reasons]) => ({
      start,
      end: start + CLIP_DURATION,
      tier: start < coldUntil ? COLD : WARM,
      type: typeOf(reasons),
    }))
    .filter(reachesIn);
}

/** The archive's own clips lie on a grid that begins with 1970. */
const gridTime = (time: number) => Math.floor(time / CLIP_DURATION) * CLIP_DURATION;

function typeOf(flags: number): Clip['type'] {
  if (flags & FLAG_ALARM) return 'alarm';
  return flags & FLAG_MOTION ? 'motion' : 'none';
}
