import { afterPress } from '@brinmoor/presses';
import { useMemo, useState } from 'react';
import type { OpenRow } from './listOpenRows';

/**
 * Keeps rows from moving beneath a finger, so that a tap hits what was seen. From the call of the function on, they stay
 * in their order, with what is known of them by now, until the finger lifts or scrolls.
 */
export function useStillRows(
  present: readonly OpenRow[],
): [rows: readonly OpenRow[], holdStill: (down: PointerEvent) => void] {
  const [held, setHeld] = useState<readonly OpenRow[]>();
  const rows = useMemo(() => (held ? withPresentRecords(held, present) : present), [held, present]);

  const holdStill = (down: PointerEvent) => {
    setHeld(rows);
    afterPress(down, () => setHeld(undefined));
  };
  return [rows, holdStill];
}

function withPresentRecords(held: readonly OpenRow[], present: readonly OpenRow[]): readonly OpenRow[] {
  if (held === present) return present;
  const known = new Map(present.map((row) => [row.id, row]));
  return held.map((row) => known.get(row.id) ?? row);
}
