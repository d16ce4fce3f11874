import type * as KZWEB2 from '../../../api-v2';

/** A place in percent of the box around it. */
export type PercentBox = { top: number; left: number; width: number; height: number };

export const WHOLE_BOX: PercentBox = { top: 0, left: 0, width: 100, height: 100 };

/** The styles that put an element there. */
export const toStyle = ({ top, left, width, height }: PercentBox) => ({
  top: `${top}%`,
  left: `${left}%`,
  width: `${width}%`,
  height: `${height}%`,
});

/** Where each panel of a layout lies. */
export function getPanelPlaces({ width: columns, height: rows, slots }: KZWEB2.Layout): PercentBox[] {
  return slots.map(({ top, left, width, height }) => ({
    top: (100 * top) / rows,
    left: (100 * left) / columns,
    width: (100 * width) / columns,
    height: (100 * height) / rows,
  }));
}

/** A key for each of some panels, by which a camera keeps its player wherever it goes. */
export function getPanelKeys(shown: readonly ({ key: string } | undefined)[]): string[] {
  const counts = new Map<string, number>();
  return shown.map((camera, slot) => {
    if (!camera) return `empty ${slot}`;
    const count = counts.get(camera.key) ?? 0;
    counts.set(camera.key, count + 1);
    return `${camera.key} ${count}`;
  });
}
