import * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
import { LARGEST_LAYOUT } from '../../libs/video/LayoutTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { getLayoutForNumCameras } from '../../libs/video/VideoUtils';
import { isListPending } from '../../stores/aggregators/lists';
import { getViewData } from '../../stores/aggregators/View';
import ServerStore from '../../stores/ServerStore';
import TourStore from '../../stores/TourStore';
import type { ViewData } from '../../types/ViewData';

/* What others have sent, as this device knows it. */

/** What it takes to show a view; nothing if no camera and no microphone of it is known, or may soon be. */
export function getPushedView(view: KZWEB2.View): ViewData | undefined {
  const layout = getPushedLayout(view);
  // Without the name by which recorders know their views: they may have another one of that name.
  const data = { ...getViewData(PanelGroupTypes.videoPush, view), layout, historyName: undefined };
  const isKnown = data.audio !== undefined || data.cameras.some(({ slot }) => slot < layout.length);
  return isKnown || view.items.some(isAwaited) ? data : undefined;
}

/** Whether its recorder has yet to list its cameras. */
const isAwaited = ({ type, serverInstance }: KZWEB2.ViewSlotItem) =>
  type === KZWEB2.Camera &&
  serverInstance !== null &&
  ServerStore.isEnabled(serverInstance) &&
  isListPending(serverInstance, ServerActions.fetchCameras);

function getPushedLayout({ layout, layoutInfo, items }: KZWEB2.View): KZWEB2.Layout {
  if (layoutInfo) {
    const { width, height, length, slots } = layoutInfo;
    return new KZWEB2.Layout('', width, height, length, slots); // by its name it might pass for the scroll view
  }
  const panels = Math.max(layout, ...items.map(({ slotIndex }) => slotIndex + 1));
  return getLayoutForNumCameras(panels) ?? LARGEST_LAYOUT;
}

/** The tour of this name in the same folders, or else the first in a folder of the same name. */
export function findPushedTour(
  { name, folder }: KZWEB2.Tour,
  folders: readonly KZWEB2.TourFolder[],
): KZWEB2.Tour | undefined {
  const named = folders.filter((each) => each.name !== ''); // the root has no name
  const path = [...named.map((each) => each.name), name].join('\n');
  const isMeant = (tour: KZWEB2.Tour) => tour.name === name && (!folder || tour.folder?.name === folder.name);
  return TourStore.getTour(path) ?? TourStore.getTours().find(isMeant);
}
