import type { View } from '../../api-v2/video/View';

/** The place of a view among those of its answer that would else have the same key. The first one has none. */
const places = new WeakMap<View, number>();

/** Tells a view from all others, also those of its name, and stays the same when the views are listed again. */
export function viewKeyOf(view: View): string {
  const { id, name, folder, items } = view;
  const owner = items[0]?.serverId ?? '';
  const own = id || `${folder?.id ?? ''}/${name}`;
  return `${owner}/${own}\n${places.get(view) ?? ''}`;
}

/** Views of several systems may begin with the same one, and be named or numbered alike. To be called with each answer. */
export function tellApart(views: readonly View[]): void {
  const counts = new Map<string, number>();
  for (const view of views) {
    const key = viewKeyOf(view);
    const count = counts.get(key) ?? 0;
    if (count > 0) places.set(view, count);
    counts.set(key, count + 1);
  }
}
