import { afterPress } from '@brinmoor/presses';

/**
 * `away`: it hasn't been at the table since that was last shown. `near`: it has, and the user knows where the rows stand.
 * `on rows`: one of them is what the next press is about.
 */
type Place = 'away' | 'near' | 'on rows';

type Listeners = {
  /** The pointer is no longer on a row. */
  onLeave: () => void;
  /** A press on a row is over, and so is its click. */
  onPressed: (row: Element) => void;
};

/** Knows what the user's pointer does at a table, so that nothing changes beneath it. */
export class TablePointer {
  place: Place = 'away';
  /** The row that is being pressed. */
  pressed: Element | undefined;

  constructor(table: HTMLTableElement, body: HTMLTableSectionElement, { onLeave, onPressed }: Listeners) {
    const leaveFor = (place: Place) => {
      const hasLeft = this.place === 'on rows';
      this.place = place;
      if (hasLeft) onLeave();
    };
    table.addEventListener('pointerenter', () => this.place === 'away' && leaveFor('near'));
    body.addEventListener('pointerenter', () => {
      this.place = 'on rows';
    });
    body.addEventListener('pointerleave', () => this.place === 'on rows' && leaveFor('near'));
    new ResizeObserver(() => table.offsetWidth === 0 && leaveFor('away')).observe(table); // nobody sees it

    body.addEventListener('pointerdown', (press) => {
      const { target } = press;
      const row = (target instanceof Element && target.closest('tr')) || undefined;
      this.pressed = row;
      if (!row) return;
      afterPress(press, () => {
        if (this.pressed === row) this.pressed = undefined;
        onPressed(row);
      });
    });
  }
}
