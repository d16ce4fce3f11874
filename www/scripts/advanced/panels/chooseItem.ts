import type { ShownItem, ShownItemConfig } from './ShownItem';

/** Makes what draws an item, by its kind and by what the browser and the web service can do. */
export function chooseItem({ item }: ShownItemConfig): ShownItem {
  return { item: () => item, setPosition() {}, uninitialize() {} };
}
