import PanelActions from '../../actions/PanelActions';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { may } from '../../stores/aggregators/may';
import PanelStore from '../../stores/PanelStore';
import { showOnLive } from '../../utils/showOnLive';
import { TextButton } from './TextButton';

const { live } = PanelGroupTypes;

/** Takes the cameras of a panel group over to the live page, as they are arranged here. */
export function PanelGroupLiveButton({ panelGroupId }: { panelGroupId: string }) {
  const canWatch = useStores(() =>
    PanelStore.getCamerasArray(panelGroupId).some((camera) => may('watch', camera)),
  );
  const show = () =>
    showOnLive(() => {
      PanelActions.setLayout({ id: live, layout: PanelStore.getLayout(panelGroupId) });
      PanelActions.setCameras({ id: live, cameras: PanelStore.getCameras(panelGroupId) });
    });
  return canWatch && <TextButton onTap={show}>{KZ._('View in Live')}</TextButton>;
}
