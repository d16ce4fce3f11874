import * as KZWEB2 from '../../../api-v2';
import { getViewLayout } from '../../libs/video/PanelGroupUtils';
import { LayoutThumbnail } from './LayoutThumbnail';

type ViewThumbnailProps = { view: KZWEB2.View; className?: string };

/** The items of a view that fill no panel. */
const NON_SLOT_TYPES: readonly unknown[] = [KZWEB2.AudioDevice];

/** The panels of a view in miniature. Those that show something are marked. */
export const ViewThumbnail = ({ view, className }: ViewThumbnailProps) => (
  <LayoutThumbnail
    layout={getViewLayout(view)}
    selectedSlots={view.items
      .filter(({ type }) => !NON_SLOT_TYPES.includes(type))
      .map(({ slotIndex }) => slotIndex)}
    className={className}
  />
);
