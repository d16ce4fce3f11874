import { type UniqueIdentifier, useDroppable } from '@dnd-kit/core';
import type { PanelDragItem } from './PanelDragItem';

/** Something on which a panel can be dropped. */
export type PanelTarget = {
  /** What a screen reader calls it. */
  name: string;
  onDrop: (dragged: PanelDragItem) => void;
};

/** Makes the element with this `ref` one; `isOver` says whether a panel is held over it. */
export function usePanelTarget(id: UniqueIdentifier, target: PanelTarget) {
  const { setNodeRef, isOver } = useDroppable({ id, data: { target } });
  return { ref: setNodeRef, isOver };
}
