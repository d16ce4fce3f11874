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
 * it comes in front. The next ones find the user before the panels, so each takes the place of one camera, and no other moves.
 */
export function arrangeView(view: KZWEB2.View, raisers: readonly Raiser[]): AppliedView<ViewData> {
  const arrange = (content: KZWEB2.View) => applyView(getViewData(live, content));
  const findMissing = (cameras: readonly LiveCamera[], raiser: Raiser) =>
    cameras.some(({ camera }) => isRaiser(camera, raiser)) ? undefined : findItem(view, raiser);

  const usual = arrange(view);
  const first = findMissing(usual.cameras, raisers[0]);
  const arranged = first ? arrange(withInFront(view, first)) : usual;
  const cameras = raisers.reduce((shown, raiser) => {
    const missing = findMissing(shown, raiser);
    const [late] = missing ? CameraStore.getCamerasForView(withInFront(view, missing)) : [];
    if (!late) return shown;
    const slot = findSpareSlot(arranged.layout, shown, raisers);
    return [...shown.filter((other) => other.slot !== slot), { ...late, slot }];
  }, arranged.cameras);
  return { ...arranged, cameras };
}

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

/** The last free panel, else the last one whose camera has raised no event, else that of the camera which was the first to do so. */
function findSpareSlot(
  { length }: KZWEB2.Layout,
  cameras: readonly LiveCamera[],
  raisers: readonly Raiser[],
): number {
  const findNeed = (slot: number) => {
    const shown = cameras.find((each) => each.slot === slot);
    return shown ? raisers.findIndex((raiser) => isRaiser(shown.camera, raiser)) : Number.NEGATIVE_INFINITY;
  };
  return minBy(range(length).toReversed(), findNeed) ?? 0;
}
