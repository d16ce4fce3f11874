import { useMemo, useState } from 'react';
import type { OpenRow } from './listOpenRows';

/** Browsers make a click of a touch a moment after the finger has left. Milliseconds. */
const LATE_CLICK = 100;

/**
 * Keeps rows from moving beneath a finger, so that a tap hits what was seen. From the call of the function on, they stay
 * in their order, with what is known of them by now, until the finger lifts or scrolls.
 */
export function useStillRows(present: readonly OpenRow[]): [rows: readonly OpenRow[], holdStill: () => void] {
  const [held, setHeld] = useState<readonly OpenRow[]>();
  const rows = useMemo(() => (held ? withPresentRecords(held, present) : present), [held, present]);

  const holdStill = () => {
    setHeld(rows);
    const isOver = new AbortController();
    let timer: ReturnType<typeof setTimeout>;
    const release = () => {
      clearTimeout(timer);
      isOver.abort();
      setHeld(undefined);
    };
    const waitForClick = () => {
      timer = setTimeout(release, LATE_CLICK);
    };
    const options = { capture: true, signal: isOver.signal };
    window.addEventListener('pointerup', waitForClick, options);
    window.addEventListener('click', release, options);
    window.addEventListener('pointercancel', release, options);
  };
  return [rows, holdStill];
}

function withPresentRecords(held: readonly OpenRow[], present: readonly OpenRow[]): readonly OpenRow[] {
  if (held === present) return present;
  const known = new Map(present.map((row) => [row.id, row]));
  return held.map((row) => known.get(row.id) ?? row);
}
