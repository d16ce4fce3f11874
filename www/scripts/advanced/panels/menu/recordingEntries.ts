import { Camera } from '../../../api-v2/video/Camera';
import { publish } from '../../core/bus';
import { _ } from '../../core/texts';
import { mode, searchMode } from '../../core/types';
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
    const saved = isSaveable(item, played) ? item : undefined;
    entries.push({
      text: _('Save Image'),
      disabled: !saved,
      onChoose: () => saved && publish('startImageDownload', saved),
    });
  }
  if (isSearched && !maySomewhere('export', servers)) return entries;
  const isAllowed = isSearched && item instanceof Camera && may('export', item.server);
  return [...entries, 'separator', ...exportEntries(facts, isAllowed)];
}

function exportEntries({ marks }: MenuFacts, isAllowed: boolean): MenuEntry[] {
  const { readTime, exportStart, exportEnd } = marks;
  const time = readTime();
  const entry = (text: string, isPossible: boolean, onChoose: () => void): MenuEntry => ({
    text,
    disabled: !isAllowed || !isPossible,
    onChoose,
  });
  return [
    entry(_('Start Export Here'), time !== null && (!exportEnd || time < exportEnd), () =>
      publish('setVideoExportStartTime', readTime()),
    ),
    entry(_('End Export Here'), time !== null && (!exportStart || time > exportStart), () =>
      publish('setVideoExportEndTime', readTime()),
    ),
    entry(_('Export and Download Video'), exportStart !== null && exportEnd !== null, () =>
      publish('showVideoExportDialog'),
    ),
    entry(_('Clear Export Markers'), exportStart !== null || exportEnd !== null, () => {
      publish('setVideoExportStartTime', null);
      publish('setVideoExportEndTime', null);
    }),
  ];
}
