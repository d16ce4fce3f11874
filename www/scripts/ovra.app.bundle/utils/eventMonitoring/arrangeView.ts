import { minBy, range, without } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { type AppliedView, applyView } from '../../actions/PanelActions';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { may } from '../../stores/aggregators/may';
import { isRaiser, type Raiser } from '../../stores/aggregators/raiser';
import { getViewData } from '../../stores/aggregators/View';
import CameraStore from '../../stores/CameraStore';
import { toCamera } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';
import type { ViewData } from '../../types/ViewData';

const { live } = PanelGroupTypes;

/**
 * A view as this device can show it, always with the cameras that have raised its events. Where the first one would be left out,
 * it comes in front. The next ones find the user before the panels, so nobody else may move: each takes the last panel that none
 * of them needs.
 */
export function arrangeView(view: KZWEB2.View, raisers: readonly Raiser[]): AppliedView<ViewData> {
  const usual = applyView(getViewData(live, view));
  const [first] = raisers;
  const item = isShown(usual.cameras, first) ? undefined : findItem(view, first);
  const arranged = item ? applyView(getViewData(live, withInFront(view, item))) : usual;

  const slots = range(arranged.layout.length).toReversed();
  const bringIn = (cameras: readonly LiveCamera[], raiser: Raiser): readonly LiveCamera[] => {
    const missing = isShown(cameras, raiser) ? undefined : findItem(view, raiser);
    if (!missing) return cameras;
    const [brought] = CameraStore.getCamerasForView(withInFront(view, missing));
    const slot = minBy(slots, (each) => {
      const shown = cameras.find((panel) => panel.slot === each);
      return shown ? raisers.findIndex((other) => isRaiser(shown.camera, other)) : Number.NEGATIVE_INFINITY;
    });
    if (!brought || slot === undefined) return cameras;
    return [...cameras.filter((shown) => shown.slot !== slot), { ...brought, slot }];
  };
  return { ...arranged, cameras: raisers.reduce(bringIn, arranged.cameras) };
}

const isShown = (cameras: readonly LiveCamera[], raiser: Raiser): boolean =>
  cameras.some(({ camera }) => isRaiser(camera, raiser));

/** The panel that a view has for a camera, if the user may watch that. */
const findItem = ({ items }: KZWEB2.View, raiser: Raiser): KZWEB2.ViewSlotItem | undefined =>
  items.find(({ type, serverInstance, id }) => {
    const source =
      type === KZWEB2.Camera && serverInstance && CameraStore.getSourceCameraById(serverInstance, id);
    const camera = source && toCamera(source);
    return camera && isRaiser(camera, raiser) && may('watch', camera);
  });

/** The same view, of which a smaller device leaves out that panel last. */
function withInFront(view: KZWEB2.View, item: KZWEB2.ViewSlotItem): KZWEB2.View {
  const { name, folder, items, layout, layoutInfo } = view;
  return new KZWEB2.View(name, folder, [item, ...without(items, item)], layout, layoutInfo);
}
