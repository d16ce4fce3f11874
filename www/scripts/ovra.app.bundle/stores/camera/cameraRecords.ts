import { memoize } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { groupBy } from '../../../api-v2/util/groupBy';
import { memoiseLast } from '../../libs/memoiseLast';
import { type ListSortType, ListSortTypes, sortItems } from '../../libs/SortUtils';
import { getMainStreams, isMainStream } from '../../libs/video/mainStreams';
import type { ArchiveCamera } from '../../types/ArchiveCamera';
import { Camera, toCamera, withoutCopyMark } from '../../types/Camera';
import { getCameraKey, itemIdFromKey, serverKeyFromCameraKey } from '../../types/StoreUtils';

/** What to leave out of a list of cameras. */
export type CameraFilter = {
  /** Disabled cameras. The first stream that is not takes the place of its camera. */
  disabled?: boolean;
  /** Cloud copies. */
  archive?: boolean;
};

type Question = CameraFilter & { sortType?: ListSortType };

/** By server key. */
export type ByServer<Item> = Readonly<Record<string, readonly Item[]>>;

/**
 * What can be asked about the cameras and their cloud copies. The answer to a question is found once, and is the very
 * same one until cameras or copies are replaced.
 */
export const getCameraRecords = memoiseLast(
  (cameras: ByServer<KZWEB2.Camera>, archiveCameras: ByServer<ArchiveCamera>) => {
    const list = memoize(
      ({ sortType = ListSortTypes.normal, ...filter }: Question): readonly Camera[] =>
        sortType === ListSortTypes.normal
          ? createList(cameras, archiveCameras, filter)
          : sortCameras(list(filter), sortType),
      { getCacheKey: ({ sortType, disabled, archive }) => [sortType, disabled, archive].join() },
    );

    /** The camera with its first copy, or the copy alone. */
    const find = memoize((key: string): Camera | undefined => {
      const serverKey = serverKeyFromCameraKey(key);
      const source = findStream(cameras[serverKey], key);
      const copyKey = source ? getCameraKey(source) : withoutCopyMark(key);
      const copy = archiveCameras[serverKey]?.find((camera) => camera.key === copyKey);
      const copies = copy ? [toCamera(copy)] : [];
      return source ? new Camera(source, copies) : copies[0];
    });
    return { list, find };
  },
);

/** A stream by its key. That of a main stream which isn't listed leads to the one that stands for it. */
export const findStream = (streams: readonly KZWEB2.Camera[] = [], key: string): KZWEB2.Camera | undefined =>
  streams.find((stream) => getCameraKey(stream) === key) ?? getMainStreams(streams).get(itemIdFromKey(key));

const sortCameras = (cameras: readonly Camera[], sortType: ListSortType): Camera[] =>
  sortItems(
    cameras.map((camera) =>
      camera.children.length > 1 ? new Camera(camera.source, sortCameras(camera.children, sortType)) : camera,
    ),
    ['name', 'server', 'service'],
    sortType,
  );

function createList(
  cameras: ByServer<KZWEB2.Camera>,
  archiveCameras: ByServer<ArchiveCamera>,
  filter: CameraFilter,
): Camera[] {
  const copiesOf = (serverKey: string) => (filter.archive ? undefined : archiveCameras[serverKey]);
  const outOfReach = Object.keys(archiveCameras).filter((serverKey) => !(serverKey in cameras));
  return [
    ...Object.entries(cameras).flatMap(([serverKey, streams]) =>
      getPart(streams, copiesOf(serverKey), filter),
    ),
    ...outOfReach.flatMap((serverKey) => copiesOf(serverKey) ?? []).map(toCamera),
  ];
}

type Copies = readonly ArchiveCamera[] | undefined;
type Part = { copies: Copies; cameras: readonly Camera[] };

/** What each recorder adds to a list, by its streams and the filter. */
const parts = new WeakMap<readonly KZWEB2.Camera[], Map<string, Part>>();

/** Looks whether a recorder's part is known already: while fifty recorders come up, each changes only its own. */
function getPart(streams: readonly KZWEB2.Camera[], copies: Copies, filter: CameraFilter): readonly Camera[] {
  const known = parts.get(streams) ?? new Map<string, Part>();
  parts.set(streams, known);
  const question = [filter.disabled, filter.archive].join();
  const before = known.get(question);
  if (before && before.copies === copies) return before.cameras;
  const mainStreams = getMainStreams(streams);
  const isMain = (stream: KZWEB2.Camera) => mainStreams.get(`${stream.parentId}`) === stream;
  const cameras = nestStreams(streams, copies, filter, isMain);
  known.set(question, { copies, cameras });
  return cameras;
}

/**
 * One entry for each device, with its further streams and all their copies as children.
 *
 * @param isMain which stream makes the entry; a device without one is left out
 */
export function nestStreams(
  streams: readonly KZWEB2.Camera[],
  copies: Copies = [],
  { disabled: leavesOutDisabled }: CameraFilter = {},
  isMain = isMainStream,
): Camera[] {
  const isListed = ({ disabled }: KZWEB2.Camera) => !(leavesOutDisabled && disabled);

  // Grouped once: a walk through all streams for each of 5,000 cameras would take seconds.
  const furtherStreams = groupBy(
    streams.filter((stream) => !isMain(stream) && isListed(stream)),
    ({ parentId }) => `${parentId}`,
  );
  const primaryIds = new Map(
    streams
      .filter((stream) => isMain(stream) || isListed(stream))
      .map((stream) => [getCameraKey(stream), `${stream.parentId}`]),
  );
  const copiesByCamera = groupBy(copies, ({ key }) => primaryIds.get(key) ?? '');

  return streams.filter(isMain).flatMap((camera) => {
    const id = `${camera.parentId}`;
    const children = [...(furtherStreams.get(id) ?? []), ...(copiesByCamera.get(id) ?? [])];
    const toCameras = (sources: typeof children) => sources.map((source) => new Camera(source));
    if (isListed(camera)) return new Camera(camera, toCameras(children));
    const [first, ...others] = children;
    return first ? new Camera(first, toCameras(others)) : [];
  });
}
