import type * as KZWEB2 from '../../../api-v2';
import type { PanelIndex } from '../../core/messages';
import type { PanelItem, SystemRecord } from '../../core/records';

/** What the user drags: its kind and the very record, so that whoever gets it needs no ids of elements. */
export type Cargo =
  | { readonly kind: 'camera'; readonly camera: KZWEB2.Camera; readonly from?: PanelIndex }
  | { readonly kind: 'map'; readonly map: KZWEB2.Map; readonly from?: PanelIndex }
  | { readonly kind: 'audioInput'; readonly input: KZWEB2.AudioDevice }
  | { readonly kind: 'system'; readonly system: SystemRecord }
  | { readonly kind: 'group'; readonly group: KZWEB2.Group }
  | { readonly kind: 'panel'; readonly from: PanelIndex; readonly item: PanelItem | undefined };
