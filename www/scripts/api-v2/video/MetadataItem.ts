import {
  FLAG_ALARM,
  FLAG_FREE_RUN,
  FLAG_MOTION,
  type MetadataFlag,
  metadataFlags,
} from '../head/metadataFlags';

const { freeRun, alarm, motion } = metadataFlags;

const flagsOf = (bits: number): MetadataFlag[] => [
  ...(bits === FLAG_FREE_RUN ? [freeRun] : []),
  ...(bits & FLAG_ALARM ? [alarm] : []),
  ...(bits & FLAG_MOTION ? [motion] : []),
];

/** One recorded stretch of a timeline. */
export class MetadataItem {
  readonly flags: readonly MetadataFlag[];
  /** The weightiest of the flags, the empty text for none; absent unless flags were given. */
  readonly activeFlag: MetadataFlag | '' | undefined;

  /**
   * @param start, end null where the web service has sent no time
   * @param flags a list, or the number that the web service sends
   */
  constructor(
    readonly start: Date | null = new Date(),
    readonly end: Date | null = new Date(),
    flags?: number | readonly MetadataFlag[],
  ) {
    const list = typeof flags === 'number' ? flagsOf(flags) : flags;
    this.flags = list ?? [];
    this.activeFlag = list && ([alarm, motion, freeRun].find((flag) => list.includes(flag)) ?? '');
  }
}
