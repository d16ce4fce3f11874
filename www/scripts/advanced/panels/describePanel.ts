import { formatString } from '@brinmoor/localization/formatString';
import type { PanelIndex } from '../core/messages';
import type { PanelItem } from '../core/records';
import { _ } from '../core/texts';

/** Says to those who can't see it which panel it is, what it shows, and how that is: "Panel 2, Loading Dock, Motion". */
export function describePanel(
  index: PanelIndex,
  item: PanelItem | undefined,
  { motion, loss }: { readonly motion: boolean; readonly loss: boolean },
): string {
  const place = typeof index === 'number' ? formatString(_('Panel {0}'), [index + 1]) : '';
  const state = loss ? _('Video Loss') : motion ? _('Motion') : '';
  return [place, nameOf(item), state].filter(Boolean).join(', ');
}

const nameOf = (item: PanelItem | undefined): string =>
  item && 'name' in item ? item.name : (item?.camera?.name ?? '');
