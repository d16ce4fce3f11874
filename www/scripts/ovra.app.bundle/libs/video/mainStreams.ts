import type * as KZWEB2 from '../../../api-v2';
import type { ItemId } from '../../../api-v2/ItemId';
import { groupBy } from '../../../api-v2/util/groupBy';

type Streams = readonly KZWEB2.Camera[];

/** The main stream of a camera names itself as the one to which it belongs. */
export const isMainStream = ({ id, parentId }: KZWEB2.Camera): boolean => `${parentId}` === `${id}`;

const found = new WeakMap<Streams, ReadonlyMap<string, KZWEB2.Camera>>();
const substitutes = new WeakSet<KZWEB2.Camera>();

/**
 * The stream that stands for each camera of a recorder, by the id of the main one. To users who may not see that, the recorder
 * doesn't list it: then the first further one takes its place.
 */
export function getMainStreams(streams: Streams): ReadonlyMap<string, KZWEB2.Camera> {
  const known = found.get(streams);
  if (known) return known;
  const byId = new Map<string, KZWEB2.Camera>();
  for (const stream of streams) {
    const id = `${stream.parentId}`;
    if (isMainStream(stream) || !byId.has(id)) byId.set(id, stream);
  }
  for (const stream of byId.values()) if (!isMainStream(stream)) substitutes.add(stream);
  found.set(streams, byId);
  return byId;
}

const devices = new WeakMap<Streams, ReadonlyMap<string, Streams>>();

/** All streams of one device of a recorder, by the id of the main one. Each live panel asks at each step of a pinch. */
export function getStreamsOf(streams: Streams, mainId: ItemId): Streams {
  const known = devices.get(streams) ?? groupBy(streams, ({ parentId }) => `${parentId}`);
  devices.set(streams, known);
  return known.get(`${mainId}`) ?? [];
}

/** The id by which a camera is kept: that of its main stream also while another one stands for it, so that it comes back. */
export const getLastingId = (stream: KZWEB2.Camera): ItemId =>
  substitutes.has(stream) ? stream.parentId : stream.id;
