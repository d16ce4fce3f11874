import { Camera } from '../../api-v2/video/Camera';
import { modeMap, panelItem, searchModeMap, sidebarMap } from '../core/addressCodes';
import { layouts } from '../core/layouts';
import type { MessageArguments, PanelIndex, TimeRange } from '../core/messages';
import { type Mode, mode, quickReplay } from '../core/types';
import { state } from '../state/state';
import type { CurrentScreen } from './CurrentScreen';
import { encodeHash } from './encoding';
import { describeReplayWindow } from './replayWindow';
import { describePanel } from './writeAddress';

type Info = CurrentScreen['currentHashInfo'];

/** Opens the client once more, with one camera or with all that the layout shows of a system. */
export function openQuickReplay(info: Info, ...wanted: MessageArguments<'quickReplayHash'>): void {
  const [form, wantedMode, panel, systemId, range] = wanted;
  const hash =
    form === quickReplay.video
      ? generateQuickReplayHashVideo(info, wantedMode, panel, range)
      : generateQuickReplayHashLayout(info, wantedMode, systemId, range);
  const address = `${location.pathname}#${encodeHash(hash)}`;
  const isTab = state.localStorageInfo.settings.quickReplay.newTab;
  window.open(address, '_blank', isTab ? undefined : describeReplayWindow(wantedMode, panel));
}

function generateQuickReplayHashVideo(info: Info, mode: Mode, panel?: PanelIndex, range?: TimeRange): object {
  const item = info.panels.get(Number(panel));
  const items = item instanceof Camera ? [describeCamera(item, 0)] : [];
  return { l: 0, z: 0, ...describePlace(info, mode), items, ...describeTime(mode, range), er: 1 };
}

function generateQuickReplayHashLayout(info: Info, mode: Mode, systemId?: string, range?: TimeRange): object {
  const { layout, panels } = info;
  const length = layout?.length ?? 0;
  const items = Array.from({ length }, (_, panel) => panel).flatMap((panel) => {
    const item = panels.get(panel);
    return item instanceof Camera && item.server.id === systemId ? [describeCamera(item, panel)] : [];
  });
  const index = layout ? layouts.indexOf(layout) : -1;
  return { l: index, ...describePlace(info, mode), items, ...describeTime(mode, range), er: 1 };
}

/** A search is always among the cameras. */
const describePlace = ({ sidebar }: Info, wanted: Mode) => ({
  sb: sidebarMap[wanted === mode.search ? 'cameras' : sidebar],
  m: modeMap[wanted],
});

const describeCamera = ({ sourceCamera: { id, server } }: Camera, panel: number) =>
  describePanel({ panel, systemId: server.id, itemId: id, kind: panelItem.camera });

const describeTime = (wanted: Mode, range?: TimeRange) =>
  wanted === mode.search && range
    ? { st: range.startTime, et: range.endTime, sm: searchModeMap.timeline }
    : {};
