import { useStores } from '../../libs/useStores';
import { may } from '../../stores/aggregators/may';
import PanelStore from '../../stores/PanelStore';
import { visitOnLive } from '../../utils/showOnLive';
import { TextButton } from './TextButton';

/** Shows the cameras of a panel group on the live page, as they are arranged here. */
export function PanelGroupLiveButton({ panelGroupId }: { panelGroupId: string }) {
  const canWatch = useStores(() =>
    PanelStore.getCamerasArray(panelGroupId).some((camera) => may('watch', camera)),
  );
  const show = () => visitOnLive(PanelStore.getLayout(panelGroupId), PanelStore.getCameras(panelGroupId));
  return canWatch && <TextButton onTap={show}>{KZ._('View in Live')}</TextButton>;
}
