import type { Layout } from '../../api-v2/video/Layout';
import { modeMap, panelItem, searchModeMap, sidebarMap } from '../core/addressCodes';
import { layouts } from '../core/layouts';
import { encodeHash } from './encoding';
import type { ItemReference, LiveScreen, PanelEntry, Screen, SearchScreen } from './Screen';

/**
 * What stands behind the "#" of a screen's address. Nothing here needs a browser, so scripts and tests can make addresses
 * too. The keys and their order are those of the addresses that people keep; JSON leaves out the keys without a value.
 */
export const writeAddress = (screen: Screen): string => encodeHash(generateHash(screen));

/** An address that opens cameras of one system: each in a panel, in the smallest layout that has room for them. */
export function writeCameraAddress(systemId: string, cameraIds: readonly (string | number)[]): string {
  return writeAddress({
    mode: 'live',
    sidebar: 'cameras',
    layout: layouts.find(({ length }) => length >= cameraIds.length),
    items: cameraIds.map((itemId, panel) => ({ panel, systemId, itemId, kind: panelItem.camera })),
  });
}

function generateHash(screen: Screen): object {
  const { systems = [], disconnected = [] } = screen;
  const sidebar = screen.mode === 'search' ? 'cameras' : screen.sidebar;
  return {
    ...(screen.mode === 'live' && generateLiveHash(screen)),
    ...(screen.mode === 'search' && generateSearchHash(screen)),
    sb: sidebarMap[sidebar],
    m: modeMap[screen.mode],
    er: screen.isQuickReplay ? 1 : undefined,
    sn: systems.length > 0 ? systems.map(({ id, serial }) => ({ s: id, n: serial })) : undefined,
    d: disconnected.length > 0 ? disconnected : undefined,
  };
}

function generateLiveHash({ layout, zoomedPanel, items, audioInput, view }: LiveScreen): object {
  return {
    l: layout ? describeLayout(layout) : -1,
    z: zoomedPanel,
    items: items.map(describePanel),
    a: audioInput && describeItem(audioInput),
    v: view && { n: view.name, s: view.systemIds, f: view.folderId },
  };
}

function generateSearchHash(screen: SearchScreen): object {
  const { layout, items, audioInputs, span, isServerTime, moment, marks, videoExport, searchMode } = screen;
  return {
    l: layout ? layouts.indexOf(layout) : -1,
    items: items.map(describePanel),
    a: audioInputs.length > 0 ? audioInputs.map(describeItem) : undefined,
    st: span?.start,
    et: span?.end,
    c: isServerTime ? 1 : undefined,
    t: moment,
    x: marks && { st: marks.start, et: marks.end },
    ve: videoExport && {
      st: videoExport.start && new Date(videoExport.start),
      et: videoExport.end && new Date(videoExport.end),
      f: videoExport.format,
      s: videoExport.systemId,
      i: videoExport.cameraIds,
    },
    sm: searchModeMap[searchMode],
  };
}

/** One that isn't in the tool bar, as many a view has it, stands there as a whole. */
export function describeLayout(layout: Layout): number | Layout {
  const index = layouts.indexOf(layout);
  return index === -1 ? layout : index;
}

export const describePanel = ({ panel, systemId, itemId, kind }: PanelEntry) => ({
  p: panel,
  s: systemId,
  i: itemId,
  t: kind,
});

const describeItem = ({ systemId, itemId }: ItemReference) => ({ s: systemId, i: itemId });
