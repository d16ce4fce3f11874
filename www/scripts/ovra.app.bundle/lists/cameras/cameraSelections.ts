import { getSelection, narrowToServer, serverSelections } from '../../common/list/listState';
import { ListItems, type ListOption, ListTypes } from '../../libs/ListTypes';
import type { ListSortType } from '../../libs/SortUtils';
import { frequentCameras, liveCameras, recentCameras } from '../../stores/aggregators/ListSelectionUtils';
import type { Right } from '../../stores/aggregators/may';
import { getServersFor } from '../../stores/aggregators/Server';
import CameraStore from '../../stores/CameraStore';
import { type Camera, toCamera } from '../../types/Camera';

/** Narrows a list to the cameras that can be steered. */
export const PTZ_LIST_ITEM: ListOption = { key: 'ptz', display: KZ.N_('PTZ') };

/** The entries of the selection menu of a list that is there for something. */
export function getMenuSelections(right: Right): readonly ListOption[] {
  const { all, live, recent, frequent } = ListItems;
  return [all, live, recent, frequent, PTZ_LIST_ITEM, ...serverSelections(getServersFor(right))];
}

/** The cameras of a list for what the user has chosen there. */
export function getCameras(id: string, sort?: ListSortType): readonly Camera[] {
  const selection = getSelection(id);
  const cameras = CameraStore.getCameras(sort, { disabled: true });
  switch (selection) {
    case ListTypes.live:
      return liveCameras(sort);
    case ListTypes.recent:
      return recentCameras(sort).map(toCamera);
    case ListTypes.frequent:
      return frequentCameras(sort).map(toCamera);
    case PTZ_LIST_ITEM.key:
      return cameras.filter((camera) => camera.isPTZ());
    default:
      return narrowToServer(cameras, selection, ({ serverKey }) => serverKey);
  }
}
