import { FLAG_ALARM, FLAG_MOTION, metadataFlags } from '../head/metadataFlags';
import type { Callback } from '../request/call';
import { Date2IETF } from '../util/dates';
import type { Camera, Metadata, MetadataItem } from '../video';
import { getMetadata } from './getMetadata';

/** By the id of each camera, and the stretches by their positions. */
type OlderShape = Record<
  string,
  { start: string; end: string; metadata: Record<string, ReturnType<typeof toOlderStretch>> }
>;

/** For older callers: what `getMetadata` finds of some cameras, in the shape in which older web services answer. */
export function metadata(
  callback: Callback<[timelines: OlderShape]>,
  cameras: readonly Camera[],
  start: Date,
  end: Date,
): void {
  const report: Callback<[Metadata]> = (status, found) => {
    found?.logout(); // this shape has no place for the session, so nobody else could end it
    callback(status, found && toOlderShape(found));
  };
  getMetadata(report, cameras, start, end);
}

const toOlderShape = ({ cameras }: Metadata): OlderShape =>
  Object.fromEntries(
    cameras.flatMap(({ instance, start, end, metadata: stretches }) => {
      const byPosition = Object.fromEntries(stretches.map(toOlderStretch).entries());
      return instance ? [[instance.id, { start, end, metadata: byPosition }]] : [];
    }),
  );

const toOlderStretch = ({ start, end, flags }: MetadataItem) => ({
  start: Date2IETF(start),
  end: Date2IETF(end),
  flags:
    (flags.includes(metadataFlags.alarm) ? FLAG_ALARM : 0) |
    (flags.includes(metadataFlags.motion) ? FLAG_MOTION : 0),
});
