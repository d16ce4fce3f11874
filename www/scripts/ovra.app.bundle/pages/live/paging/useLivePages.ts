import { isEqual } from 'es-toolkit';
import { useState } from 'react';
import PanelActions from '../../../actions/PanelActions';
import TourActions from '../../../actions/TourActions';
import { useStores } from '../../../libs/useStores';
import { OWN_LIVE } from '../../../libs/video/PanelGroupTypes';
import { getPageableCameras } from '../../../stores/aggregators/liveCameras';
import PanelStore from '../../../stores/PanelStore';
import { type Camera, getListedKey } from '../../../types/Camera';
import { restoreArrangement, restoreOwnView } from '../../../utils/restoreOwnView';
import { countPages, findPage, getPage, turnPage } from './pages';

/** The pages of all live cameras, in the present layout. What the user has arranged stands in front of the first. */
export function useLivePages(groupId: string) {
  /** The page that was turned to in the present layout. Until then, the first panel tells where the user is. */
  const [turned, setTurned] = useState<{ page: number; firstKey?: string; panelCount: number }>();
  const { cameraCount, panelCount, page, ownPage, isPage } = useStores(() => {
    const cameras = getPageableCameras();
    const panelCount = PanelStore.getLayout(groupId).length;
    const passing = PanelStore.getPassing();
    const ownPage = PanelStore.isLiveArranged() ? findOwnPage(cameras, panelCount) : undefined;
    const [shown] = PanelStore.getCameras(groupId);
    const start = shown ? { page: 1, firstKey: getListedKey(shown.camera) } : { page: 0 }; // an empty one is none of them
    const place = passing === 'page' && turned?.panelCount === panelCount ? turned : start;
    // Recorders come and go, and with them the cameras before this one: by its number alone, others would be passed over.
    const turnedTo = findPage(place.firstKey, cameras, panelCount) ?? place.page;
    return {
      cameraCount: cameras.length,
      panelCount,
      ownPage,
      page: passing === undefined && ownPage !== undefined ? ownPage : turnedTo,
      isPage: passing !== 'visit' && !PanelStore.isLiveAside(),
    };
  });
  const pageCount = countPages(cameraCount, panelCount);
  const first = ownPage === 0 ? 0 : 1;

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
    const next = turnPage(page, pageCount, isForward, first);
    if (!isPage || next === ownPage) {
      onLeave(PanelStore.getCamerasArray(PanelStore.getOwnLiveId()));
      restoreArrangement();
      return true;
    }
    if (cameraCount === 0) return false;
    const cameras = getPage(getPageableCameras(), next, panelCount);
    onLeave(cameras);
    setTurned({ page: next, firstKey: cameras[0]?.key, panelCount });
    TourActions.removeTour(groupId);
    const panels = cameras.map((camera, slot) => ({ camera, slot }));
    PanelActions.setCameras({ id: groupId, cameras: panels, passing: 'page' });
    return true;
  };
  return {
    /** Nothing where the live page shows none of them. */
    page: (isPage && Math.min(Math.floor(page), pageCount) - first + 1) || undefined,
    pageCount: pageCount - first + 1,
    turn,
  };
}

/** The number of the user's own page: 0, in front of all others, unless it has the very cameras of one of them. */
function findOwnPage(cameras: readonly Camera[], panelCount: number): number {
  const panels = PanelStore.getCameras(PanelStore.getOwnLiveId()).map(({ camera, slot }) => [
    slot,
    getListedKey(camera),
  ]);
  const page = findPage(`${panels[0]?.[1]}`, cameras, panelCount) ?? 0;
  const listed = getPage(cameras, page, panelCount).map(({ key }, slot) => [slot, key]);
  return Number.isInteger(page) && isEqual(panels, listed) ? page : 0;
}
