import type { KeyboardCoordinateGetter } from '@dnd-kit/core';
import { sortBy } from 'es-toolkit';

type Box = Pick<DOMRectReadOnly, 'left' | 'top' | 'width' | 'height'>;

const middleOf = ({ left, top, width, height }: Box) => ({ x: left + width / 2, y: top + height / 2 });

/** Of some boxes the next one in the direction of an arrow key, best one that lies straight ahead. */
export function findNextBox(key: string, from: Box, boxes: Iterable<Box>): Box | undefined {
  const isAcross = key === 'ArrowLeft' || key === 'ArrowRight';
  if (!isAcross && key !== 'ArrowUp' && key !== 'ArrowDown') return undefined;
  const sign = key === 'ArrowRight' || key === 'ArrowDown' ? 1 : -1;
  const start = middleOf(from);
  const measured = [...boxes].map((box) => {
    const { x, y } = middleOf(box);
    const ahead = sign * (isAcross ? x - start.x : y - start.y);
    const aside = Math.abs(isAcross ? y - start.y : x - start.x);
    const reach = (isAcross ? box.height + from.height : box.width + from.width) / 2;
    return { box, ahead, aside, isAside: aside > reach - 1 };
  });
  const candidates = measured.filter(({ ahead }) => ahead > 1);
  return sortBy(candidates, [({ isAside }) => Number(isAside), ({ ahead }) => Math.round(ahead), 'aside'])[0]
    ?.box;
}

/** Lets each arrow key move a dragged panel from one drop target to the next. */
export const findNextTarget: KeyboardCoordinateGetter = (event, { context }) => {
  const { collisions, collisionRect: panel, droppableRects } = context;
  const from = collisions?.[0] && droppableRects.get(collisions[0].id);
  const next = from && findNextBox(event.code, from, droppableRects.values());
  if (!next || !panel) return undefined;
  const { x, y } = middleOf(next);
  return { x: x - panel.width / 2, y: y - panel.height / 2 };
};
