/*
 * Turns the selection stored for a list into the devices to show, and builds the menu from which
 * that selection is made. Both functions read their sources anew at each call and keep nothing, so
 * AudioDevicesList calls them inside useStores to follow changes.
 */
import type * as KZWEB2 from '../../../api-v2';
import { getSelection, narrowToServer, serverSelections } from '../../common/list/listState';
import { ListItems, type ListOption, ListTypes } from '../../libs/ListTypes';
import type { ListSortType } from '../../libs/SortUtils';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import AudioDeviceStore from '../../stores/AudioDeviceStore';
import {
  frequentAudioDevices,
  liveAudioDevices,
  recentAudioDevices,
} from '../../stores/aggregators/ListSelectionUtils';
import type { Right } from '../../stores/aggregators/may';
import { getServersFor } from '../../stores/aggregators/Server';
import PanelStore from '../../stores/PanelStore';
import { getServerKey } from '../../types/StoreUtils';

/** The entries of the selection menu of a list that is there for something. */
export function getMenuSelections(right: Right): readonly ListOption[] {
  const { all, live, recent, frequent } = ListItems;
  return [all, live, recent, frequent, ...serverSelections(getServersFor(right))];
}

/** The audio devices of a list for what the user has chosen there. */
export function getAudioDevices(id: string, sort?: ListSortType): readonly KZWEB2.AudioDevice[] {
  const selection = getSelection(id);
  switch (selection) {
    case ListTypes.live:
      // Here the devices follow from the cameras in the live panels, not from the store of audio
      // devices.
      return liveAudioDevices(PanelStore.getCameras(PanelGroupTypes.live), sort);
    case ListTypes.recent:
      return recentAudioDevices(sort);
    case ListTypes.frequent:
      return frequentAudioDevices(sort);
    // Whatever is not one of the three named selections lands here, a server's key as well as the
    // entry for all. It is handed on as it is, to be compared with the key of each device's
    // server.
    default: {
      const devices = AudioDeviceStore.getAllAudioDevices(sort, true);
      return narrowToServer(devices, selection, ({ server }) => getServerKey(server));
    }
  }
}
