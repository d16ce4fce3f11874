import type { Size } from '../../common/components/page/previewBounds';
import { DetailsPagePanelGroup } from '../../panels/DetailsPagePanelGroup';

type AudioDeviceVideoProps = { size: Size; panelGroupId: string };

/** What the cameras see that belong with an audio device. */
export const AudioDeviceVideo = ({ size, panelGroupId }: AudioDeviceVideoProps) => (
  <div style={size}>
    <DetailsPagePanelGroup groupId={panelGroupId} area={size} />
  </div>
);
