import type { Size } from '../common/components/page/previewBounds';
import { DetailsPagePanelGroup } from './DetailsPagePanelGroup';

type AssociatedVideoProps = { size: Size; panelGroupId: string };

/** What the cameras around something see, which `useAssociatedCameras` has put into the panel group. */
export const AssociatedVideo = ({ size, panelGroupId }: AssociatedVideoProps) => (
  <div style={size}>
    <DetailsPagePanelGroup groupId={panelGroupId} area={size} />
  </div>
);
