import { groupBy } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { memoiseLast } from '../../libs/memoiseLast';
import { type ListSortType, sortItems } from '../../libs/SortUtils';
import type { ArchiveCamera } from '../../types/ArchiveCamera';
import { Camera } from '../../types/Camera';
import { getCameraKey } from '../../types/StoreUtils';

/** What to leave out of a list of cameras. */
export type CameraFilter = {
  /** Disabled cameras. The first stream that is not takes the place of its camera. */
  disabled?: boolean;
  /** Cloud copies. */
  archive?: boolean;
};

export type ByServer<Item> = Readonly<Record<string, readonly Item[]>>;

type Sort = (cameras: Camera[]) => Camera[];

/**
 * Gives the way to the lists that can be made of the cameras and their cloud copies. Each is made when it is first
 * asked for, and stays the very same one until cameras or copies are replaced.
 */
export const getCameraLists = memoiseLast(
  (cameras: ByServer<KZWEB2.Camera>, archiveCameras: ByServer<ArchiveCamera>) => {
    const lists = new Map<string, readonly Camera[]>();
    return (sortType: ListSortType | undefined, filter: CameraFilter): readonly Camera[] => {
      const question = [sortType, filter.disabled, filter.archive].join();
      const sort: Sort = (items) => sortItems(items, ['name', 'server', 'service'], sortType);
      const list = lists.get(question) ?? sort(createList(cameras, archiveCameras, filter, sort));
      lists.set(question, list);
      return list;
    };
  },
);

function createList(
  cameras: ByServer<KZWEB2.Camera>,
  archiveCameras: ByServer<ArchiveCamera>,
  filter: CameraFilter,
  sort: Sort,
): Camera[] {
  const copiesOf = (serverKey: string) => (filter.archive ? [] : (archiveCameras[serverKey] ?? []));
  const outOfReach = Object.keys(archiveCameras).filter((serverKey) => !(serverKey in cameras));
  return [
    ...Object.entries(cameras).flatMap(([serverKey, streams]) =>
      listRecorder(streams, copiesOf(serverKey), filter, sort),
    ),
    ...outOfReach.flatMap(copiesOf).map((copy) => new Camera(copy)),
  ];
}

/** One entry for each device, with its further streams and all their copies as children. */
function listRecorder(
  streams: readonly KZWEB2.Camera[],
  copies: readonly ArchiveCamera[],
  filter: CameraFilter,
  sort: Sort,
): Camera[] {
  const isListed = ({ disabled }: KZWEB2.Camera) => !(filter.disabled && disabled);
  const isPrimary = ({ id, parentId }: KZWEB2.Camera) => `${parentId}` === `${id}`;

  // Grouped once: a walk through all streams for each of 5,000 cameras would take seconds.
  const furtherStreams = groupBy(
    streams.filter((stream) => !isPrimary(stream) && isListed(stream)),
    ({ parentId }) => `${parentId}`,
  );
  const primaryIds = new Map(
    streams
      .filter((stream) => isPrimary(stream) || isListed(stream))
      .map((stream) => [getCameraKey(stream), `${stream.parentId}`]),
  );
  const copiesByCamera = groupBy(copies, ({ key }) => primaryIds.get(key) ?? '');

  return streams.filter(isPrimary).flatMap((camera) => {
    const children = [...(furtherStreams[`${camera.id}`] ?? []), ...(copiesByCamera[`${camera.id}`] ?? [])];
    const toCameras = (sources: typeof children) => sort(sources.map((source) => new Camera(source)));
    if (isListed(camera)) return new Camera(camera, toCameras(children));
    const [first, ...others] = children;
    return first ? new Camera(first, toCameras(others)) : [];
  });
}
