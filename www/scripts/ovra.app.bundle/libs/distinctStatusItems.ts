import { uniqBy } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';

/** What a recorder reports a state for. */
export type StatusItem = KZWEB2.Camera | KZWEB2.Trigger | KZWEB2.Map;

const KINDS = [KZWEB2.Camera, KZWEB2.Trigger, KZWEB2.Map];

/** The items that have a state, each of them once, in their order. A camera and a trigger may share an id. */
export function distinctStatusItems(items: readonly object[]): readonly StatusItem[] {
  const kindOf = (item: object) => KINDS.findIndex((Kind) => item instanceof Kind);
  const known = items.filter((item): item is StatusItem => kindOf(item) >= 0);
  return uniqBy(known, (item) => `${kindOf(item)}|${item.id}`);
}
