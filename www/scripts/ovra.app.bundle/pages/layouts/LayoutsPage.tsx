import type * as KZWEB2 from '../../../api-v2';
import PanelActions from '../../actions/PanelActions';
import { Page } from '../../common/components/page/Page';
import { useStores } from '../../libs/useStores';
import { catalogueLayoutFor } from '../../libs/video/LayoutUtils';
import { getLiveId, PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { isScrollViewName } from '../../libs/video/PanelGroupUtils';
import { LayoutsList } from '../../lists/layouts/LayoutsList';
import { getNextCameras, getPageableCameras } from '../../stores/aggregators/liveCameras';
import PanelStore from '../../stores/PanelStore';
import { showInPassing, showOnLive } from '../../utils/showOnLive';
import { LayoutsToolbar } from './LayoutsToolbar';

const { live } = PanelGroupTypes;

/** Lets the user choose how the panels of the live page are arranged. */
export function LayoutsPage() {
  const selectedLayouts = useStores(() => [PanelStore.getLayout(getLiveId(PanelStore.getState().groups))]);
  return (
    <Page pageName="layouts-page" header={<LayoutsToolbar />}>
      <LayoutsList id="layouts-page-list" selectedItems={selectedLayouts} onItemTap={showInLayout} />
    </Page>
  );
}

function showInLayout(listed: KZWEB2.Layout): void {
  // Not the form for an upright page, which would stay when the device is turned.
  const layout = catalogueLayoutFor(listed);
  if (!isScrollViewName(layout.name)) {
    showInPassing(() => PanelActions.setLayout({ id: live, layout, next: getNextCameras() }));
    return;
  }
  // No swipe leads from the scroll view back to what the user has arranged, but the next layout does.
  showOnLive(() => {
    // Before the cameras, so that these don't count as used.
    PanelActions.setLayout({ id: live, layout });
    const cameras = getPageableCameras().map((camera, slot) => ({ camera, slot }));
    PanelActions.setCameras({ id: live, cameras });
  });
}
