/*
 * Builds an address that describes a replay and opens it in a tab or in a window of its own. The
 * wanted form chooses between one camera of a panel and the cameras of one system in the present
 * layout. Both ways read the shared panel state, use short keys and codes, and end in the same
 * encoded hash.
 */
import { Camera } from '../../api-v2/video/Camera';
import { modeMap, panelItem, searchModeMap, sidebarMap } from '../core/addressCodes';
import type { MessageArguments, PanelIndex, TimeRange } from '../core/messages';
import { type Mode, mode, quickReplay, type Sidebar } from '../core/types';
import { state } from '../state/state';
import { encodeHash } from './encoding';
import { describeReplayWindow, REPLAY_WINDOW } from './replayWindow';
import { describeLayout, describePanel } from './writeAddress';

/**
 * Opens the client once more, with one camera or with all that the layout shows of a system.
 * @param section the section of the left column that is open
 */
export function openQuickReplay(section: Sidebar, ...wanted: MessageArguments<'quickReplayHash'>): void {
  const [form, wantedMode, panel, systemId, range] = wanted;
  const hash =
    form === quickReplay.video
      ? generateQuickReplayHashVideo(section, wantedMode, panel, range)
      : generateQuickReplayHashLayout(section, wantedMode, systemId, range);
  // Without the origin, a path such as "//advanced.web" would name another host.
  const address = `${location.origin}${location.pathname}#${encodeHash(hash)}`;
  const isTab = state.localStorageInfo.settings.quickReplay.newTab;
  const opened = window.open(address, '_blank', isTab ? undefined : describeReplayWindow(wantedMode, panel));
  // The page inside recognises itself by this name, so a tab must not get it. A blocked window
  // gives null and has nothing to name.
  if (opened && !isTab) opened.name = REPLAY_WINDOW;
}

function generateQuickReplayHashVideo(
  section: Sidebar,
  mode: Mode,
  panel?: PanelIndex,
  range?: TimeRange,
): object {
  // Without a panel the index is NaN, which finds no item, and the address then has an empty list.
  const item = state.currentPanelItems.items[Number(panel)];
  // Whichever panel the camera came from, it goes to panel 0, since the new layout has one panel.
  const items = item instanceof Camera ? [describeCamera(item, 0)] : [];
  return { l: 0, z: 0, ...describePlace(section, mode), items, ...describeTime(mode, range), er: 1 };
}

function generateQuickReplayHashLayout(
  section: Sidebar,
  mode: Mode,
  systemId?: string,
  range?: TimeRange,
): object {
  const { layout, items: shown } = state.currentPanelItems;
  // Panels keep their numbers and leave gaps: with systems 1, 2, 1 in panels 0 to 2, system 1
  // gives panels 0 and 2.
  const items = shown.flatMap((item, panel) =>
    item instanceof Camera && item.server.id === systemId ? [describeCamera(item, panel)] : [],
  );
  const l = describeLayout(layout);
  return { l, ...describePlace(section, mode), items, ...describeTime(mode, range), er: 1 };
}

/** A search is always among the cameras. */
const describePlace = (section: Sidebar, wanted: Mode) => ({
  sb: sidebarMap[wanted === mode.search ? 'cameras' : section],
  m: modeMap[wanted],
});

const describeCamera = ({ sourceCamera: { id, server } }: Camera, panel: number) =>
  describePanel({ panel, systemId: server.id, itemId: id, kind: panelItem.camera });

/**
 * Times go along for a search with a range; live mode drops a range that was passed.
 */
const describeTime = (wanted: Mode, range?: TimeRange) =>
  wanted === mode.search && range
    ? { st: range.startTime, et: range.endTime, sm: searchModeMap.timeline }
    : {};
