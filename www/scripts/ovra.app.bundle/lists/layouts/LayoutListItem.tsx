/*
 * Draws a layout as a row with a thumbnail and a text, and matches that text against a filter.
 * Both uses take it from describeLayout, so a search finds what the row shows.
 */
import type * as KZWEB2 from '../../../api-v2';
import { ListItem } from '../../common/list/ListItem';
import { matchesText } from '../../common/list/listState';
import { LayoutThumbnail } from '../../common/thumbnail/LayoutThumbnail';
import { formatString } from '../../libs/UiUtils';
import { isScrollViewName } from '../../libs/video/PanelGroupUtils';
import styles from './LayoutListItem.module.css';

export type LayoutListItemProps = {
  layout: KZWEB2.Layout;
  selected?: boolean;
  /**
   * Without it, the row gets no tap handler at all.
   */
  onTap?: (layout: KZWEB2.Layout) => void;
};

/** A layout that panels can be arranged in. */
export const LayoutListItem = ({ layout, selected, onTap }: LayoutListItemProps) => (
  <ListItem
    left={<LayoutThumbnail layout={layout} className={styles.thumbnail} />}
    lines={[describeLayout(layout)]}
    selected={selected}
    onTap={onTap && (() => onTap(layout))}
  />
);

LayoutListItem.containsText = ({ layout }: Pick<LayoutListItemProps, 'layout'>, text: string): boolean =>
  matchesText([describeLayout(layout)], text);

function describeLayout({ name, length }: KZWEB2.Layout): string {
  // The name is checked before the length, so a scroll view never shows a number. Otherwise a
  // length of 1 gives "1 panel" and 4 gives "4 panels".
  if (isScrollViewName(name)) return KZ._('Scrollable Panels');
  return length === 1 ? KZ._('1 panel') : formatString(KZ._('{0} panels'), [length]);
}
