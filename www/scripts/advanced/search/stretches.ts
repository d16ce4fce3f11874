import { type Spanning, Stretches } from '@brinmoor/recordings';
import { type MetadataFlag, metadataFlags } from '../../api-v2/head/metadataFlags';
import type { Metadata, MetadataInformation } from '../../api-v2/video/Metadata';
import { keyOf } from '../items/keyOf';
import { type Input, sourceOf } from './sourceOf';

/** The weightier come first. */
const { alarm, motion, freeRun } = metadataFlags;
const byWeight = [alarm, motion, freeRun] as const;

/** When one input was recorded, for each reason. */
export type InputStretches = Readonly<Record<MetadataFlag, Stretches>>;

/**
 * What a reply tells of the recordings, in an order that answers at once. What the web service has sent without a usable span
 * is left out. All times are instants, in milliseconds since 1970 or as dates.
 */
class RecordedStretches {
  readonly #inputs = new Map<string, InputStretches>();
  /** Whether nothing was recorded of any input. */
  readonly isEmpty: boolean;

  constructor({ cameras, audioInputs }: Metadata) {
    let count = 0;
    for (const { instance, metadata } of [...cameras, ...audioInputs]) {
      if (!instance) continue;
      const usable = sortByFlag(metadata);
      count += usable.alarm.length + usable.motion.length + usable.freeRun.length;
      this.#inputs.set(keyOfSource(instance), {
        alarm: new Stretches(usable.alarm),
        motion: new Stretches(usable.motion),
        freeRun: new Stretches(usable.freeRun),
      });
    }
    this.isEmpty = count === 0;
  }

  /** Nothing for an input that was not asked about. */
  of(input: Input): InputStretches | undefined {
    return this.#inputs.get(keyOfSource(input));
  }

  /** @param tolerance how far from the time something still counts, in milliseconds */
  isRecorded(input: Input, instant: Date | number, tolerance = 0): boolean {
    const time = Number(instant);
    const stretches = this.of(input);
    return byWeight.some((flag) => stretches?.[flag].touch(time - tolerance, time + tolerance));
  }

  /** Whether an input was asked about, and nothing was recorded of it from the start of a span until just before its end. */
  isGap(input: Input, { start, end }: Spanning): boolean {
    const stretches = this.of(input);
    return stretches !== undefined && !byWeight.some((flag) => stretches[flag].touch(+start, +end - 1));
  }

  /** The weightiest reason for which an input was recorded at a time. */
  flagAt(input: Input, instant: Date | number): MetadataFlag | undefined {
    const stretches = this.of(input);
    return byWeight.find((flag) => stretches?.[flag].touch(Number(instant)));
  }
}

const keyOfSource = (input: Input) => keyOf(sourceOf(input));

/** What was recorded for no reason that is known counts as recorded all the time. */
function sortByFlag(items: MetadataInformation['metadata']) {
  const usable: Record<MetadataFlag, { start: Date; end: Date }[]> = { alarm: [], motion: [], freeRun: [] };
  for (const { start, end, activeFlag } of items) {
    if (start && end && start <= end) usable[activeFlag || freeRun].push({ start, end });
  }
  return usable;
}

const known = new WeakMap<Metadata, RecordedStretches>();

/** Made once for each reply. */
export function stretchesOf(metadata: Metadata): RecordedStretches {
  const stretches = known.get(metadata) ?? new RecordedStretches(metadata);
  known.set(metadata, stretches);
  return stretches;
}
