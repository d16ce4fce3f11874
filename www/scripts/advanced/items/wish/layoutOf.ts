import { Layout } from '../../../api-v2/video/Layout';
import type { View } from '../../../api-v2/video/View';
import { layouts } from '../../core/layouts';
import { panelCount } from '../../core/limits';

/** The layout of a view. Where it has none that can be shown, one of the tool bar has room for all that the view holds. */
export function layoutOf({ layoutInfo, layout, items }: View): Layout {
  if (layoutInfo && isUsable(layoutInfo)) {
    const { name, width, height, length, slots, aspectRatio, ws } = layoutInfo;
    if (length === slots.length && length <= panelCount) return layoutInfo;
    const shown = slots.slice(0, panelCount);
    return new Layout(name, width, height, shown.length, shown, aspectRatio, ws);
  }
  const needed = Math.max(layout, ...items.map(({ slotIndex }) => slotIndex + 1));
  return layouts.find(({ length }) => length >= needed) ?? (layouts.at(-1) as Layout);
}

const isUsable = ({ width, height, slots }: Layout): boolean =>
  width > 0 &&
  height > 0 &&
  slots.length > 0 &&
  slots.every(
    (slot) =>
      slot.width > 0 &&
      slot.height > 0 &&
      slot.left >= 0 &&
      slot.top >= 0 &&
      slot.left + slot.width <= width &&
      slot.top + slot.height <= height,
  );

/** Whether two layouts have the same panels, whatever they are called. */
export function isSameLayout(one: Layout, other: Layout): boolean {
  const [shape, otherShape] = [one, other].map(({ width, height, slots }) =>
    JSON.stringify([width, height, slots.map((slot) => [slot.left, slot.top, slot.width, slot.height])]),
  );
  return shape === otherShape;
}
