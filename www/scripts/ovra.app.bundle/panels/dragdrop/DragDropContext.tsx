import {
  type Announcements,
  type CollisionDetection,
  closestCenter,
  DndContext,
  type DragEndEvent,
  type DroppableContainer,
  KeyboardSensor,
  pointerWithin,
  useSensor,
  useSensors,
} from '@dnd-kit/core';
import { type ReactNode, useEffect } from 'react';
import { formatString } from '../../libs/UiUtils';
import { panelDrag } from '../../libs/video/panelDrag';
import { findNextTarget } from './findNextTarget';
import type { PanelDragItem } from './PanelDragItem';
import { PointerDragSensor } from './PointerDragSensor';
import type { PanelTarget } from './usePanelTarget';

type DragDropContextProps = {
  children: ReactNode;
  /** Called for a panel that was let go where nothing takes it. */
  onDropNowhere: (dragged: PanelDragItem) => void;
};

/** What the panels of a group, the drop targets for them and the preview of a drag share. It must wrap no player. */
export function DragDropContext({ children, onDropNowhere }: DragDropContextProps) {
  const sensors = useSensors(
    useSensor(PointerDragSensor),
    useSensor(KeyboardSensor, { coordinateGetter: findNextTarget }),
  );
  useEffect(() => () => panelDrag.set(false), []);

  const onDragEnd = ({ active, collisions }: DragEndEvent) => {
    const isWanted = panelDrag.isDragged(); // not once the panels have gone
    panelDrag.set(false);
    const dragged: PanelDragItem | undefined = active.data.current?.item;
    if (!isWanted || !dragged) return;
    // The kit's `over` may still be the target before.
    const container: DroppableContainer | undefined = collisions?.[0]?.data?.droppableContainer;
    const target: PanelTarget | undefined = container?.data.current?.target;
    if (target) target.onDrop(dragged);
    else onDropNowhere(dragged);
  };
  return (
    <DndContext
      sensors={sensors}
      autoScroll={false}
      collisionDetection={findTargets}
      accessibility={{ announcements, screenReaderInstructions: { draggable: describeKeys() } }}
      onDragStart={() => panelDrag.set(true)}
      onDragEnd={onDragEnd}
      onDragCancel={() => panelDrag.set(false)}
    >
      {children}
    </DndContext>
  );
}

/** Where the pointer is, or else the nearest target: keys have no pointer. */
const findTargets: CollisionDetection = (drag) =>
  drag.pointerCoordinates ? pointerWithin(drag) : closestCenter(drag);

const describeKeys = () =>
  KZ._(
    'Press Space to pick the panel up, the arrow keys to choose a place, Space to drop it there, and Escape to leave it where it was.',
  );

const nameOf = (item: { data: DroppableContainer['data'] } | null): string =>
  item?.data.current?.target?.name ?? item?.data.current?.name ?? '';

const announcements: Announcements = {
  onDragStart: ({ active }) => formatString(KZ._('{0} is picked up.'), [nameOf(active)]),
  onDragOver: ({ over }) => (over ? nameOf(over) : undefined),
  onDragEnd: ({ active, over }) =>
    over ? formatString(KZ._('{0} is dropped on {1}.'), [nameOf(active), nameOf(over)]) : undefined,
  onDragCancel: ({ active }) => formatString(KZ._('{0} stays where it was.'), [nameOf(active)]),
};
