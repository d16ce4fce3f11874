import { kebabCase } from 'es-toolkit';
import { useEffect, useEffectEvent } from 'react';
import CameraActions from '../../actions/CameraActions';
import { Page } from '../../common/components/page/Page';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import PanelStore from '../../stores/PanelStore';
import { ptzTypes } from '../../types/PtzTypes';
import { PresetList } from './PresetList';
import { PtzPresetsToolbar } from './PtzPresetsToolbar';

/** Sends the camera in focus of a panel group to one of its stored positions. */
export function PtzPresetsPage({ groupId }: { groupId: string }) {
  const camera = useStores(() => PanelStore.getFocusCamera(groupId)?.camera);
  const fetchPresets = useEffectEvent(() => {
    if (camera && camera.getPtzType() !== ptzTypes.none) CameraActions.getPtzPresets.defer(camera);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another camera has other presets.
  useEffect(() => fetchPresets(), [camera?.key]);

  const listId = `${kebabCase(groupId)}-focus-ptz-presets-page-list`;
  return (
    <Page pageName="ptz-presets-page" header={<PtzPresetsToolbar id={listId} />}>
      <PresetList id={listId} camera={camera} />
    </Page>
  );
}

export const LiveFocusPtzPresetsPage = () => <PtzPresetsPage groupId={PanelGroupTypes.live} />;
export const SearchFocusPtzPresetsPage = () => <PtzPresetsPage groupId={PanelGroupTypes.search} />;
export const VideoPushFocusPtzPresetsPage = () => <PtzPresetsPage groupId={PanelGroupTypes.videoPush} />;
