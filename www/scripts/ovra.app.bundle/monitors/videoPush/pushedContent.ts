import * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
import TourActions from '../../actions/TourActions';
import { LARGEST_LAYOUT } from '../../libs/video/LayoutTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { getLayoutForNumCameras } from '../../libs/video/VideoUtils';
import { type Answer, lookUp } from '../../stores/aggregators/lookUp';
import { getViewData } from '../../stores/aggregators/View';
import ServerStore from '../../stores/ServerStore';
import TourStore from '../../stores/TourStore';
import { getServiceKey } from '../../types/StoreUtils';
import type { ViewData } from '../../types/ViewData';

/* What others have sent, as this device knows it. */

/** What it takes to show a view, with all of it that is known by now. */
export function getPushedView(view: KZWEB2.View): ViewData {
  // Without the name by which recorders know their views: they may have another one of that name.
  return {
    ...getViewData(PanelGroupTypes.videoPush, view),
    layout: getPushedLayout(view),
    historyName: undefined,
  };
}

/**
 * Looks for a view of which at least one camera or the microphone can be shown. The others may come later.
 *
 * @param since when it was needed first, by `steadyNow`
 */
export function lookForPushedView(view: KZWEB2.View, since: number): Answer<ViewData> {
  const data = getPushedView(view);
  const isKnown = data.audio !== undefined || data.cameras.some(({ slot }) => slot < data.layout.length);
  const servers = view.items.flatMap(({ type, serverInstance }) =>
    type === KZWEB2.Camera && serverInstance ? serverInstance : [],
  );
  return lookUp(isKnown ? data : undefined, { call: ServerActions.fetchCameras, servers, since });
}

function getPushedLayout({ layout, layoutInfo, items }: KZWEB2.View): KZWEB2.Layout {
  if (layoutInfo) {
    const { width, height, length, slots } = layoutInfo;
    return new KZWEB2.Layout('', width, height, length, slots); // by its name it might pass for the scroll view
  }
  const panels = Math.max(layout, ...items.map(({ slotIndex }) => slotIndex + 1));
  return getLayoutForNumCameras(panels) ?? LARGEST_LAYOUT;
}

/**
 * Looks for the tour of this name in the very same folders: in any other, it is another one. Where the sender has it in none, it may
 * be in one here, unless several have that name.
 *
 * @param service the web service by which it was sent: others may have another tour of that name
 * @param since when it was needed first, by `steadyNow`
 */
export function lookForPushedTour(
  { name }: KZWEB2.Tour,
  folders: readonly KZWEB2.TourFolder[],
  service: KZWEB2.Service | undefined,
  since: number,
): Answer<KZWEB2.Tour> {
  const named = folders.filter((each) => each.name !== ''); // the root has no name
  const path = [...named.map((each) => each.name), name].join('\n');
  const servers = service && ServerStore.getServersForService(service);
  const ownerKey = service && getServiceKey(service);
  const found = lookUp(TourStore.getTour(path, ownerKey), { call: TourActions.fetchTours, servers, since });
  if (found.kind !== 'none' || named.length > 0) return found;
  const tree = TourStore.getTree();
  const isMeant = (tour: KZWEB2.Tour) => tour.name === name && (!ownerKey || tree.isOwnedBy(tour, ownerKey));
  const [only, ...others] = tree.items.filter(isMeant);
  return only && others.length === 0 ? { kind: 'this', item: only } : found;
}
