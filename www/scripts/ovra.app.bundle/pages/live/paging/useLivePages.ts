import { useState } from 'react';
import PanelActions from '../../../actions/PanelActions';
import TourActions from '../../../actions/TourActions';
import { useStores } from '../../../libs/useStores';
import CameraStore from '../../../stores/CameraStore';
import PanelStore from '../../../stores/PanelStore';
import type { Camera } from '../../../types/Camera';
import { getPageableCameras } from '../pageableCameras';
import { countPages, findPage, getPage, turnPage } from './pages';

/** The pages of all live cameras, in the present layout. */
export function useLivePages(groupId: string) {
  const { cameraCount, panelCount } = useStores([CameraStore, PanelStore], () => ({
    cameraCount: getPageableCameras().length,
    panelCount: PanelStore.getLayout(groupId).length,
  }));
  const [page, setPage] = useState(() =>
    findPage(PanelStore.getCameras(groupId), getPageableCameras(), panelCount),
  );
  const pageCount = countPages(cameraCount, panelCount);

  /**
   * Shows the next page or the one before. Returns false where there is none, as long as no recorder has listed cameras.
   * @param onLeave called with the cameras of the page that comes, while the panels still show the one that goes
   */
  const turn = (isForward: boolean, onLeave: (next: readonly Camera[]) => void): boolean => {
    if (cameraCount === 0 && PanelStore.isLiveFilledByItself()) return false;
    const next = turnPage(page, pageCount, isForward);
    const cameras = getPage(getPageableCameras(), next, panelCount);
    onLeave(cameras);
    setPage(next);
    TourActions.removeTour(groupId);
    PanelActions.setCameras({ id: groupId, cameras: cameras.map((camera, slot) => ({ camera, slot })) });
    return true;
  };
  return { page: Math.min(page, pageCount), pageCount, turn };
}
