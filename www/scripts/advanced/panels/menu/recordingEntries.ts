/*
 * Offers to save a picture and to mark a stretch for export, and only in a timeline search. The
 * rights on the servers decide whether entries appear at all; the item in the panel decides
 * whether they can be used.
 */
import { Camera } from '../../../api-v2/video/Camera';
import { publish } from '../../core/bus';
import { _ } from '../../core/texts';
import { mode, searchMode } from '../../core/types';
import { exportEntries } from '../../items/exportEntries';
import { isSaveable } from '../../items/isSaveable';
import type { MenuEntries, MenuEntry } from '../../kit/menu/entries';
import { may, maySomewhere } from '../../state/rights';
import type { MenuFacts } from './MenuFacts';

/** What can be taken out of the recordings that a panel plays: its picture, or a stretch of video. */
export function recordingEntries(facts: MenuFacts): MenuEntries {
  const { item, isSearched, played, servers } = facts;
  if (facts.mode !== mode.search || facts.searchMode !== searchMode.timeline) return [];
  const entries: MenuEntry[] = [];
  if (maySomewhere('saveRecorded', servers)) {
    // One value serves both the disabled state and the handler, which therefore publishes nothing
    // when there is no picture to save.
    const saved = isSaveable(item, played) ? item : undefined;
    entries.push({
      text: _('Save Image'),
      disabled: !saved,
      onChoose: () => saved && publish('startImageDownload', saved),
    });
  }
  // Before anything has been searched, the export entries stay in the menu but are not allowed;
  // afterwards they go if no server grants the export.
  if (isSearched && !maySomewhere('export', servers)) return entries;
  const isAllowed = isSearched && item instanceof Camera && may('export', item.server);
  const marking = exportEntries({
    marks: facts.exportMarks,
    isAllowed,
    readTime: facts.marks.readTime,
    texts: { start: _('Start Export Here'), end: _('End Export Here') },
  });
  return [...entries, 'separator', ...marking];
}
