import { useEffect } from 'react';
import PanelActions from '../../actions/PanelActions';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { getPageableCameras } from '../../stores/aggregators/liveCameras';
import PanelStore from '../../stores/PanelStore';

const { live } = PanelGroupTypes;

/** Nobody has to choose a camera before seeing one: a live page that the user hasn't arranged fills itself. */
export function useFirstPicture(): void {
  const cameras = useStores(() =>
    PanelStore.isLiveFilledByItself() ? getPageableCameras().slice(0, PanelStore.getLayout(live).length) : [],
  );
  const isAnyGone = useStores(() => PanelStore.isLiveFilledByItself() && PanelStore.isLiveCameraGone());
  // biome-ignore lint/correctness/useExhaustiveDependencies: a camera that is gone leaves its panel to another one
  useEffect(() => {
    if (cameras.length > 0) PanelActions.fillPanels.defer({ id: live, cameras });
  }, [cameras, isAnyGone]);
}
