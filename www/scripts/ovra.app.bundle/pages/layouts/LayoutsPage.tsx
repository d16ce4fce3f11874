import type * as KZWEB2 from '../../../api-v2';
import PanelActions from '../../actions/PanelActions';
import { Page } from '../../common/components/page/Page';
import { useStores } from '../../libs/useStores';
import { catalogueLayoutFor } from '../../libs/video/LayoutUtils';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { isScrollViewName } from '../../libs/video/PanelGroupUtils';
import { LayoutsList } from '../../lists/layouts/LayoutsList';
import { getPageableCameras } from '../../stores/aggregators/liveCameras';
import PanelStore from '../../stores/PanelStore';
import { showOnLive } from '../../utils/showOnLive';
import { LayoutsToolbar } from './LayoutsToolbar';

const { live } = PanelGroupTypes;

/** Lets the user choose how the panels of the live page are arranged. */
export function LayoutsPage() {
  const selectedLayouts = useStores(() => [PanelStore.getLayout(PanelStore.getOwnLiveId())]);
  return (
    <Page pageName="layouts-page" header={<LayoutsToolbar />}>
      <LayoutsList id="layouts-page-list" selectedItems={selectedLayouts} onItemTap={showInLayout} />
    </Page>
  );
}

function showInLayout(listed: KZWEB2.Layout): void {
  // Not the form for an upright page, which would stay when the device is turned.
  const layout = catalogueLayoutFor(listed);
  showOnLive(() => {
    // Before the cameras, so that those of the scroll view don't count as used.
    PanelActions.setLayout({ id: live, layout });
    if (!isScrollViewName(layout.name)) return;
    const cameras = getPageableCameras().map((camera, slot) => ({ camera, slot }));
    PanelActions.setCameras({ id: live, cameras });
  });
}
