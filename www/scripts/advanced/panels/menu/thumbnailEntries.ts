/*
 * Offers to play from a frame of a thumbnail search or to search a shorter or longer range around
 * it, and gives nothing in other modes. Without a frame the entries stay visible but disabled.
 */
import { ThumbnailSearchInfo } from '../../../api-v2/video/ThumbnailSearchInfo';
import { publish } from '../../core/bus';
import { canLengthen, canShorten } from '../../core/limits';
import { _ } from '../../core/texts';
import { mode, searchMode } from '../../core/types';
import type { MenuEntry } from '../../kit/menu/entries';
import type { MenuFacts } from './MenuFacts';

/** What can be done with a frame of a thumbnail search. */
export function thumbnailEntries({ item, marks, ...facts }: MenuFacts): MenuEntry[] {
  if (facts.mode !== mode.search || facts.searchMode !== searchMode.thumbnail) return [];
  const frame = item instanceof ThumbnailSearchInfo ? item : undefined;
  // Serves both changes of range: true goes with the shorter one, false with the longer, and the
  // present interval is sent along.
  const zoom = (isIn: boolean) => () => frame && publish('thumbnailZoom', frame, marks.interval, isIn);
  return [
    { text: _('Play from here'), disabled: !frame, onChoose: () => frame && publish('thumbnailPlay', frame) },
    {
      text: _('Shorter time range'),
      disabled: !frame || !canShorten(marks.span),
      onChoose: zoom(true),
    },
    {
      text: _('Longer time range'),
      disabled: !frame || !canLengthen(marks.span),
      onChoose: zoom(false),
    },
  ];
}
