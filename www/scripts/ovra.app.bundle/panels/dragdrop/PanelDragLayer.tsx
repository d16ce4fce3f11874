import { createPortal } from 'react-dom';
import { DragDropToolbarItems } from '../../header/DragDropToolbarItems';
import { useDragRound, useDragToolbar } from '../../libs/video/panelDrag';
import type { PercentBox } from '../../libs/video/panelPlaces';
import { CustomDragLayer } from './CustomDragLayer';
import { DragDropContext } from './DragDropContext';
import { MovablePanel } from './MovablePanel';
import type { PanelDragItem } from './PanelDragItem';
import styles from './PanelDragLayer.module.css';

/** Pixels. A larger preview would hide where it can be dropped. */
const DRAG_LAYER_MAX_SIZE = 200;
const PREVIEW_SIZE = { width: DRAG_LAYER_MAX_SIZE, height: DRAG_LAYER_MAX_SIZE };

type PanelDragLayerProps = {
  /** Each panel with the key and the place that it has in its group. */
  panels: readonly { key: string; item: PanelDragItem; position: PercentBox }[];
  /** Called for a panel that was let go where nothing takes it. */
  onDropNowhere: (dragged: PanelDragItem) => void;
};

/** Lies over the panels of a group while they can be dragged. */
export function PanelDragLayer({ panels, onDropNowhere }: PanelDragLayerProps) {
  const toolbar = useDragToolbar();
  const round = useDragRound();
  return (
    <div className={styles.layer}>
      <DragDropContext key={round} onDropNowhere={onDropNowhere}>
        {panels.map(({ key, ...panel }) => (
          <MovablePanel key={key} dragKey={key} {...panel} />
        ))}
        <CustomDragLayer size={PREVIEW_SIZE} />
        {toolbar && createPortal(<DragDropToolbarItems />, toolbar)}
      </DragDropContext>
    </div>
  );
}
