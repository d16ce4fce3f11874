import { uniq } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import ServerActions from '../../actions/ServerActions';
import TourActions from '../../actions/TourActions';
import ViewActions from '../../actions/ViewActions';
import { followStores } from '../../libs/followStores';
import type { PageType } from '../../libs/PageTypes';
import { getPanelGroupForPageType, PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { getConnectedServers } from '../../stores/aggregators/Server';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import PanelStore from '../../stores/PanelStore';
import TourStore from '../../stores/TourStore';
import { recorderCameraOf } from '../../types/Camera';
import { showLists, showServers } from '../showLists';

/** Has renewed what a page shows in other ways than as a list: each page that opens begins anew with it. */
export class ShownListsManager {
  #page: PageType | undefined;
  #stopShowing: (() => void)[] = [];
  readonly #unsubscribe = followStores(() => {
    const { pageId } = ApplicationStore.getCurrentPageInfo();
    if (pageId === this.#page) return;
    this.#page = pageId;
    this.#stop();
    this.#stopShowing = [
      showServers(),
      showLists([ServerActions.fetchCameras], () => getServersInPanels(pageId)),
      ...(pageId === PanelGroupTypes.live ? showLiveLists() : []),
    ];
  });

  cleanup(): void {
    this.#unsubscribe();
    this.#stop();
  }

  #stop(): void {
    for (const stop of this.#stopShowing) stop();
  }
}

/** What a tour and event monitoring put there next comes from these. */
const showLiveLists = () => [
  showLists([TourActions.fetchTours, ViewActions.fetchViews], () =>
    TourStore.getActiveTourId(PanelGroupTypes.live) === undefined ? [] : getConnectedServers(),
  ),
  showLists([EventMonitoringActions.fetchProfiles], () =>
    EventMonitoringStore.getActiveProfile() ? getConnectedServers() : [],
  ),
];

/** Details pages have the cameras around what they tell of in a group of their own. */
function getServersInPanels(page: PageType): readonly KZWEB2.Server[] {
  const cameras = [getPanelGroupForPageType(page), `${page}Associations`].flatMap((group) =>
    PanelStore.getCamerasArray(group),
  );
  return uniq(cameras.flatMap((camera) => recorderCameraOf(camera)?.server ?? []));
}
