/*
 * Offers what suits any item of a panel: taking it away, cutting the sound, zooming, and going
 * from a live camera to a search of it. The mode decides which entries exist, while the item and
 * the layout decide which of them can be chosen. The handlers only publish messages.
 */
import { Camera } from '../../../api-v2/video/Camera';
import { RecorderMap } from '../../../api-v2/video/RecorderMap';
import { publish } from '../../core/bus';
import { _ } from '../../core/texts';
import { mode, searchMode } from '../../core/types';
import type { MenuEntry } from '../../kit/menu/entries';
import { may } from '../../state/rights';
import type { MenuFacts } from './MenuFacts';

/** What can be done with whatever a panel shows: take it away, make it large, search it. */
export function itemEntries(facts: MenuFacts): MenuEntry[] {
  const { panel, item, items, isZoomed, searchMode: kind } = facts;
  const isSearch = facts.mode === mode.search;
  const entries: MenuEntry[] = [];
  if (!isSearch) {
    const isMap = item instanceof RecorderMap;
    entries.push({
      text: withName(
        isMap ? _('Clear Map') : _('Disconnect Camera'),
        item && 'name' in item ? item.name : undefined,
      ),
      disabled: !item,
      onChoose: () => publish('detachItemPanel', panel),
    });
    if (facts.hasSound) entries.push(soundEntry(facts));
  }
  if (!isSearch || kind !== searchMode.thumbnail) {
    // A lone item has nothing to be enlarged against. In a layout of four, an empty panel can be
    // chosen only while something is zoomed, so that there is a way back.
    entries.push({
      text: zoomText(facts),
      disabled: items.length <= 1 || !(item || isZoomed),
      onChoose: () => publish('zoomPanel', panel),
    });
  }
  if (facts.mode === mode.live && item instanceof Camera && may('search', item)) {
    entries.push({ text: _('Search This Camera'), onChoose: () => search(item) });
  }
  return entries;
}

const soundEntry = ({ audioInput }: MenuFacts): MenuEntry => ({
  text: withName(_('Disconnect Audio'), audioInput?.name),
  disabled: !audioInput,
  onChoose: () => publish('detachAudioInput'),
});

function zoomText({ item, isZoomed }: MenuFacts): string {
  if (item instanceof RecorderMap) return isZoomed ? _('Zoom out Map') : _('Zoom in Map');
  return isZoomed ? _('Zoom out Video') : _('Zoom in Video');
}

const withName = (text: string, name: string | undefined): string => (name ? `${text}: ${name}` : text);

/**
 * The mode is announced before the inputs, so listeners hear of the search first and then of its
 * camera, which is the source and not the item itself.
 */
function search({ sourceCamera }: Camera): void {
  publish('modeChange', mode.search);
  publish('setSearchInputs', [sourceCamera], []);
}
