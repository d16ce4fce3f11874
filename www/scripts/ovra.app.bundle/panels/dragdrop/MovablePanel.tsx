import { useDraggable } from '@dnd-kit/core';
import { useEffect, useEffectEvent } from 'react';
import PanelActions from '../../actions/PanelActions';
import TourActions from '../../actions/TourActions';
import { formatString } from '../../libs/UiUtils';
import { type PercentBox, toStyle } from '../../libs/video/panelPlaces';
import PanelStore from '../../stores/PanelStore';
import styles from './MovablePanel.module.css';
import type { PanelDragItem } from './PanelDragItem';
import { usePanelTarget } from './usePanelTarget';

type MovablePanelProps = { dragKey: string; item: PanelDragItem; position: PercentBox };

/**
 * Lies over a panel that can be dragged, and shows when another one is held over it. It lets pointers through, since the
 * panel still takes its taps; a finger that moves on the panel drags it. For the keyboard it is a button of its own.
 */
export function MovablePanel({ dragKey, item, position }: MovablePanelProps) {
  const name = item.camera?.name ?? KZ._('Empty panel');
  const { attributes, listeners, setNodeRef, setActivatorNodeRef } = useDraggable({
    id: dragKey,
    data: { item, name },
  });
  const { ref, isOver } = usePanelTarget(dragKey, {
    name,
    onDrop: ({ id, slot }) => {
      const isTaken = [slot, item.slot].some((place) => PanelStore.isSlotTaken(id, place));
      if (slot === item.slot || !isTaken) return;
      TourActions.removeTour(id); // it would fill the panels again
      PanelActions.swapPanels({ id, slot, target: item.slot });
    },
  });

  const startDrag = useEffectEvent((nativeEvent: PointerEvent) =>
    listeners?.onPointerDown?.({ nativeEvent }),
  );
  useEffect(() => {
    const onPointerDown = (event: PointerEvent) => {
      const isOnPanel = event.target instanceof Element && event.target.matches(`[data-slot="${item.slot}"]`);
      if (isOnPanel) startDrag(event);
    };
    window.addEventListener('pointerdown', onPointerDown);
    return () => window.removeEventListener('pointerdown', onPointerDown);
  }, [item.slot]);

  return (
    <div
      ref={(element) => {
        setNodeRef(element);
        ref(element);
      }}
      className={styles.panel}
      style={toStyle(position)}
      data-over={isOver || undefined}
    >
      {item.camera && (
        <button
          ref={setActivatorNodeRef}
          type="button"
          className={styles.handle}
          aria-describedby={attributes['aria-describedby']}
          onKeyDown={(event) => listeners?.onKeyDown?.(event)}
        >
          <span>{formatString(KZ._('Move {0}'), [name])}</span>
        </button>
      )}
    </div>
  );
}
