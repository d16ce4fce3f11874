import { modeMap, panelItem, searchModeMap } from '../core/addressCodes';
import { layouts } from '../core/layouts';
import { type Fields, isRecord, listOf } from '../core/values';
import { checkHash } from './checkHash';
import { decodeHash } from './encoding';
import { fieldsOf, textOf } from './fields';
import { withoutEscapes } from './readAddress';
import type { NoScreen, Screen } from './Screen';

/**
 * Addresses of earlier versions, of which there are two forms. Each is only put into the words of the form that followed
 * it, and what it says is checked once, at the end.
 */

/** Does for them what `readAddress` does for those of today. */
export function readOlderAddress(written: string): Screen | NoScreen | undefined {
  const text = withoutEscapes(written);
  const decoded = decodeHash(text);
  const hash = isRecord(decoded) ? decoded : parseLegacyHash1(text);
  return hash && checkHash(parseLegacyHash2(hash));
}

/** The second form: JSON with long names. */
function parseLegacyHash2(hash: Fields): Fields {
  const { mode, quality, size, layout, sidebar, zoomedPanel } = hash;
  const common = { quality, size, l: layout };
  if (mode === 'search') return { ...common, ...parseSearch(hash) };
  if (mode !== 'live') return common;

  const live = { ...common, m: modeMap.live, sb: sidebar, z: zoomedPanel };
  const systems = listOf(hash.viewServerIds);
  // A view brings all that the panels show.
  if (textOf(hash.viewName) && systems.length > 0) {
    return { ...live, l: undefined, v: { n: hash.viewName, s: systems } };
  }
  const { server, id } = fieldsOf(hash.audioInput);
  return { ...live, items: parsePanels(hash), a: { s: server, i: id } };
}

const parsePanels = ({ items, cameras }: Fields): Fields[] =>
  items
    ? listOf(items).map((item, p) => {
        const { serverId, itemId, type } = fieldsOf(item);
        return { p, s: serverId, i: itemId, t: type };
      })
    : listOf(cameras).map((camera, p) => {
        const { serverId, cameraId } = fieldsOf(camera);
        return { p, s: serverId, i: cameraId, t: panelItem.camera };
      });

function parseSearch(hash: Fields): Fields {
  const { searchServerId: s, layout, searchMode, videoExport } = hash;
  const cameras = listOf(hash.searchCameraIds);
  const { server, cameras: exported, start, end, format } = fieldsOf(videoExport);
  return {
    m: modeMap.search,
    l: layout ?? cameras.length,
    items: cameras.map((i, p) => ({ p, s, i, t: panelItem.camera })),
    a: listOf(hash.searchAudioIds).map((i) => ({ s, i })),
    st: hash.searchStart,
    et: hash.searchEnd,
    sm: searchMode === 'thumbnail' ? searchModeMap.thumbnail : searchModeMap.timeline,
    ve: { s: server, i: exported, st: start, et: end, f: format },
  };
}

const legacyHashDelimiter = 'Z';
const legacyViewPrefix = '!';
const legacySearchPrefix = '+';
const legacyEmptyHashItem = '';

/** The first form: a row of tokens. Gives what the second form has, or nothing for a text of another kind. */
function parseLegacyHash1(text: string): Fields | undefined {
  const [prefix, ...tokens] = text.split(legacyHashDelimiter);
  if (prefix === legacyViewPrefix) return processLegacyLiveHash1(tokens);
  if (prefix === legacySearchPrefix) return processLegacySearchHash1(tokens);
  return undefined;
}

function processLegacyLiveHash1([count, ...tokens]: readonly string[]): Fields | undefined {
  const layout = layouts.findIndex(({ length }) => `${length}` === count);
  const panels = layouts[layout]?.length ?? 0;
  if (panels === 0 || tokens.length < 2 * panels) return undefined;
  const [quality, size, zoomedPanel] = tokens.slice(2 * panels);
  return {
    mode: 'live',
    layout,
    cameras: Array.from({ length: panels }, (_, panel) => ({
      serverId: tokens[2 * panel],
      cameraId: tokens[2 * panel + 1],
    })),
    quality,
    size,
    zoomedPanel: legacyValueForHashItem(zoomedPanel),
  };
}

function processLegacySearchHash1([searchServerId, count, ...tokens]: readonly string[]): Fields | undefined {
  const cameras = legacyValueForHashItem(count);
  if (cameras === undefined || tokens.length < cameras) return undefined;
  const [start, end, quality, size] = tokens.slice(cameras);
  return {
    mode: 'search',
    searchServerId,
    searchCameraIds: tokens.slice(0, cameras),
    searchStart: legacyValueForHashItem(start),
    searchEnd: legacyValueForHashItem(end),
    quality,
    size,
  };
}

/** Numbers are written in decimal digits. */
const legacyValueForHashItem = (token = legacyEmptyHashItem): number | undefined =>
  /^\d+$/.test(token) ? Number(token) : undefined;
