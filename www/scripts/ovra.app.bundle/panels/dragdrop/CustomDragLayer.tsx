import { useDndContext, useDndMonitor } from '@dnd-kit/core';
import { useState } from 'react';
import { createPortal } from 'react-dom';
import type { Point } from '../../libs/video/zoomRoi';
import { liveSourcePanelContent } from '../placeholders/panelContents';
import { StillFrame } from '../StillFrame';
import styles from './CustomDragLayer.module.css';
import type { PanelDragItem } from './PanelDragItem';
import { getPreviewPlace, getPreviewSize, type Size } from './previewBox';

const NOT_MOVED: Point = { x: 0, y: 0 };

type CustomDragLayerProps = {
  /** The largest preview, in pixels. Without it, the preview is as large as the panel. */
  size?: Partial<Size>;
};

/** Shows the panel that is being dragged, over the whole window. */
export function CustomDragLayer({ size }: CustomDragLayerProps) {
  const { active, activeNodeRect: panel, activatorEvent: down } = useDndContext();
  const [moved, setMoved] = useState(NOT_MOVED);
  useDndMonitor({
    onDragStart: () => setMoved(NOT_MOVED),
    onDragMove: ({ delta }) => setMoved(delta),
  });

  const item: PanelDragItem | undefined = active?.data.current?.item;
  if (!item || !panel) return null;
  // A panel that keys move has no pointer, and is held in its middle.
  const start =
    down instanceof PointerEvent
      ? { x: down.clientX, y: down.clientY }
      : { x: panel.left + panel.width / 2, y: panel.top + panel.height / 2 };
  const preview = getPreviewSize(panel, size);
  const place = getPreviewPlace({ x: start.x + moved.x, y: start.y + moved.y }, preview);
  return createPortal(
    <div id="custom-drag-layer" className={styles.layer}>
      <div className={styles.preview} style={{ ...preview, translate: `${place.x}px ${place.y}px` }}>
        {item.camera ? (
          <StillFrame groupId={item.id} slot={item.slot} maxSize={Math.max(preview.width, preview.height)} />
        ) : (
          liveSourcePanelContent()
        )}
      </div>
    </div>,
    document.body,
  );
}
