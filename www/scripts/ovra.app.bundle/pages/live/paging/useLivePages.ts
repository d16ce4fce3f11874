import { useState } from 'react';
import PanelActions from '../../../actions/PanelActions';
import TourActions from '../../../actions/TourActions';
import { useStores } from '../../../libs/useStores';
import { OWN_LIVE } from '../../../libs/video/PanelGroupTypes';
import { getPageableCameras } from '../../../stores/aggregators/liveCameras';
import PanelStore from '../../../stores/PanelStore';
import { type Camera, getListedKey } from '../../../types/Camera';
import { restoreOwnView } from '../../../utils/restoreOwnView';
import { countPages, findPage, getPage, turnPage } from './pages';

/** The pages of all live cameras, in the present layout. */
export function useLivePages(groupId: string) {
  /** The page that was turned to in the present layout. Until then, the first panel tells where the user is. */
  const [turned, setTurned] = useState<{ page: number; firstKey?: string; panelCount: number }>();
  const { cameraCount, panelCount, page } = useStores(() => {
    const cameras = getPageableCameras();
    const panelCount = PanelStore.getLayout(groupId).length;
    const [shown] = PanelStore.getCameras(groupId);
    const place =
      turned?.panelCount === panelCount ? turned : { page: 1, firstKey: shown && getListedKey(shown.camera) };
    // Recorders come and go, and with them the cameras before this one: by its number alone, others would be passed over.
    const page = findPage(place.firstKey, cameras, panelCount) ?? place.page;
    return { cameraCount: cameras.length, panelCount, page };
  });
  const pageCount = countPages(cameraCount, panelCount);

  /**
   * Shows the next page or the one before. Returns false where there is none: no recorder has listed cameras.
   * @param onLeave called with the cameras of the page that comes, while the panels still show the one that goes
   */
  const turn = (isForward: boolean, onLeave: (next: readonly Camera[]) => void): boolean => {
    if (PanelStore.isLiveAside()) {
      // What an event shows is none of the pages: whoever swipes it away sees their own view again.
      onLeave(PanelStore.getCamerasArray(OWN_LIVE));
      restoreOwnView();
      return true;
    }
    if (cameraCount === 0) return false;
    const next = turnPage(page, pageCount, isForward);
    const cameras = getPage(getPageableCameras(), next, panelCount);
    onLeave(cameras);
    setTurned({ page: next, firstKey: cameras[0]?.key, panelCount });
    TourActions.removeTour(groupId);
    const panels = cameras.map((camera, slot) => ({ camera, slot }));
    PanelActions.setCameras({ id: groupId, cameras: panels, isPage: true });
    return true;
  };
  return { page: Math.min(Math.floor(page), pageCount), pageCount, turn };
}
