import type * as KZWEB2 from '../../../api-v2';
import type { ListEntry } from '../../common/list/ListEntry';
import { filterTree } from '../../common/list/listState';
import type { ArchiveCamera } from '../../types/ArchiveCamera';
import { Camera, getListedKey, toCamera } from '../../types/Camera';
import { CameraSourceTypes } from '../../types/CameraSourceTypes';
import { CamerasListItem, type CamerasListItemProps } from './CamerasListItem';
import { hasStreams, isStream } from './streams';

/** The list from which a camera is picked for live video. */
export const CAMERAS_PAGE_LIST = 'cameras-page-list';

/** A class of sources: the cameras of recorders, or their cloud copies. */
export type CameraType = typeof KZWEB2.Camera | typeof ArchiveCamera;

/** What the page around a list decides about its rows. */
export type RowOptions = {
  selectedItems: readonly Camera[];
  /** Unless it is given, a camera is disabled while there is no video of it. */
  isItemDisabled?: (camera: Camera, selectedItems: readonly Camera[]) => boolean;
  showSourceIndicators: boolean;
  onItemTap: CamerasListItemProps['onTap'];
};

type CameraRow = ListEntry<{ source: CamerasListItemProps }>;

/** The key of a camera's row. The row for the camera's own stream, one level deeper, has another one. */
export function listItemIdForItem(camera: Camera): string {
  const mark = hasStreams(camera) ? '-streams' : '';
  const target = camera.sourceType === CameraSourceTypes.cloudArchive ? `-${camera.source.targetId}` : '';
  return camera.key + mark + target;
}

/** The keys of the rows that can be opened. */
export const getExpandableIds = (cameras: readonly Camera[]): readonly string[] =>
  cameras.filter(hasStreams).map(listItemIdForItem);

export const filterCameras = (cameras: readonly Camera[], text: string): readonly Camera[] =>
  text === ''
    ? cameras
    : filterTree(
        cameras,
        (camera) => CamerasListItem.containsText({ camera }, text),
        ({ source }, children) => new Camera(source, children),
      );

export function toRows(
  cameras: readonly Camera[],
  { selectedItems, isItemDisabled, ...options }: RowOptions,
): CameraRow[] {
  const selectedKeys = new Set(selectedItems.map(getListedKey));
  const isSelected = ({ key }: Camera) => selectedKeys.has(key);
  const toRow = (camera: Camera): CameraRow => ({
    key: listItemIdForItem(camera),
    content: drawRow,
    source: {
      camera,
      disabled: isItemDisabled?.(camera, selectedItems),
      selected: isSelected(camera) || camera.children.some(isSelected),
      showSourceIndicators: options.showSourceIndicators,
      onTap: options.onItemTap,
    },
    // The first one is the camera's own stream.
    children:
      camera.source && hasStreams(camera)
        ? [toCamera(camera.source), ...camera.children.filter(isStream)].map(toRow)
        : undefined,
  });
  return cameras.map(toRow);
}

const drawRow: CameraRow['content'] = ({ source }) => <CamerasListItem {...source} />;
