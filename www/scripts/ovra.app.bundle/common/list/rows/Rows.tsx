import { followPress } from '@brinmoor/presses';
import { type PointerEvent, useRef, useState } from 'react';
import type { OpenRow } from './listOpenRows';
import { Row } from './Row';
import styles from './Rows.module.css';
import { RowsInUse } from './RowsInUse';
import type { ListArea } from './useListArea';
import { useRowKeys } from './useRowKeys';
import { useStillRows } from './useStillRows';
import { type RowLayout, useVirtualRows } from './useVirtualRows';

type RowsProps = {
  listId: string;
  rows: readonly OpenRow[];
  area: ListArea;
  /** Names what the list shows: a filter text, an order and a selection. */
  view: string;
  layout?: RowLayout;
};

/** The rows of a list that are near the screen, in a box that is as high as all of them. */
export function Rows({ listId, rows: present, area, view, layout }: RowsProps) {
  const list = useRef<HTMLUListElement>(null);
  const [inUse] = useState(() => new RowsInUse());
  const [rows, holdStill] = useStillRows(present);
  const { virtualizer, drawn, room } = useVirtualRows({ listId, rows, area, view, layout, inUse });

  const placeOf = (target: EventTarget): number => {
    const row = target instanceof Element ? target.closest<HTMLElement>('li[data-index]') : null;
    return row?.parentElement === list.current ? Number(row?.dataset.index) : -1;
  };
  const keyHandlers = useRowKeys({ list, rows, placeOf, virtualizer, top: area.top, inUse });
  const onPointerDown = (down: PointerEvent) => {
    const row = rows[placeOf(down.target)];
    if (!row || !down.isPrimary || down.button !== 0) return;
    holdStill(down.nativeEvent);
    // A row that went would take a finger along that scrolls.
    followPress(down.nativeEvent, { lastsInScroll: true, onEnd: inUse.use(row.id) });
  };

  return (
    <ul
      ref={list}
      className={styles.rows}
      style={{ paddingTop: room.above, paddingBottom: room.below }}
      onPointerDownCapture={onPointerDown}
      {...keyHandlers}
    >
      {drawn.map(({ key, index, top }) => {
        const row = rows[index];
        return (
          row && (
            <Row
              key={key}
              ref={virtualizer.measureElement}
              listId={listId}
              row={row}
              index={index}
              top={top}
              height={layout?.heightOf(row.entry)}
              inUse={inUse}
            />
          )
        );
      })}
    </ul>
  );
}
