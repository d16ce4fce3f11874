import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import TourActions from '../../actions/TourActions';
import { PageTypes } from '../../libs/PageTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import PanelStore from '../../stores/PanelStore';
import { TextButton } from './TextButton';

const { live } = PanelGroupTypes;

/** Takes the cameras of a panel group over to the live page, as they are arranged here. */
export function PanelGroupLiveButton({ panelGroupId }: { panelGroupId: string }) {
  const showLive = () => {
    TourActions.removeTour(live);
    PanelActions.setLayout({ id: live, layout: PanelStore.getLayout(panelGroupId) });
    PanelActions.setCameras({ id: live, cameras: PanelStore.getCameras(panelGroupId) });
    ApplicationActions.changePage(PageTypes.live);
  };
  return <TextButton onTap={showLive}>{KZ._('View in Live')}</TextButton>;
}
