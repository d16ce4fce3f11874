import { DndContext, MouseSensor, TouchSensor, useSensor, useSensors } from '@dnd-kit/core';
import type { ReactNode } from 'react';
import { UxConstants } from '../../libs/UxConstants';

const { dragStartDistance, pressMinimumDuration } = UxConstants.gesture;

/** A click is no drag, and neither is a swipe: a mouse must move first, a finger must rest. */
const MOUSE = { activationConstraint: { distance: dragStartDistance } };
const TOUCH = { activationConstraint: { delay: pressMinimumDuration, tolerance: dragStartDistance } };

/**
 * The one context that everything dragged, every drop target and the preview of a drag share. The panels load it by
 * `import()` after their first picture. So it must wrap no player, which would begin anew when the context arrives.
 */
export function DragDropContext({ children }: { children: ReactNode }) {
  const sensors = useSensors(useSensor(MouseSensor, MOUSE), useSensor(TouchSensor, TOUCH));
  return <DndContext sensors={sensors}>{children}</DndContext>;
}
