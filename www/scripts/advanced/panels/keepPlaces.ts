import type { Server } from '../../api-v2/Server';
import { Camera } from '../../api-v2/video/Camera';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import { ViewSlotItem } from '../../api-v2/video/viewItems';
import { subscribe } from '../core/bus';
import type { PanelItem } from '../core/records';
import { watchLive } from '../items/watchLive';
import { getLiveWish } from '../items/wish/LiveWish';
import { getSystem } from '../state/queries';
import { type AwaitedItem, state } from '../state/state';
import { followProgress, progressOf } from '../systems/progress';

/**
 * What log-outs have taken from the panels of live video, by panel. The panels say nothing of it, since somebody else may look at them
 * now, nor does the address, which would have a reload connect the systems again. It is awaited once the user connects its system.
 */
const places = new Map<number, AwaitedItem>();

const isLive = watchLive();

/** In other modes, the panels tell of what is shown there. */
function giveUp(isMeant: (panel: number) => boolean): void {
  if (isLive()) for (const panel of [...places.keys()].filter(isMeant)) places.delete(panel);
}

function bringBack(): void {
  if (!isLive()) return;
  for (const [panel, item] of [...places]) {
    const system = getSystem(item.serverId);
    if (!system || ['idle', 'asking'].includes(progressOf(system))) continue;
    places.delete(panel);
    getLiveWish().resume(panel, item);
  }
}

followProgress(bringBack);
subscribe('modeChange', bringBack);
subscribe('panelAttachedItem', (changed) => giveUp((panel) => panel === changed));
subscribe('panelLayoutChanged', ({ length }) => giveUp((panel) => panel >= length));
subscribe('viewSet', () => places.clear());

/**
 * Keeps the places of a system that the user has logged out of, until they fill them with something else.
 *
 * @param left what the panels had of it until then
 * @param waiting what panels still waited for, whichever system has it
 */
export function keepPlaces(
  server: Server,
  left: ReadonlyMap<number, PanelItem>,
  waiting: ReadonlyMap<number, AwaitedItem>,
): void {
  const own = [...waiting].filter(([, item]) => item.serverId === server.id);
  for (const [panel, item] of [...own, ...left]) {
    const isFree = !isLive() || state.currentPanelItems.items[panel] === -1; // loading this may have taken a while
    const place = item instanceof ViewSlotItem ? item : describe(server, panel, item);
    if (isFree && place) places.set(panel, place);
  }
  bringBack();
}

function describe(server: Server, panel: number, item: PanelItem): AwaitedItem | undefined {
  if (item instanceof RecorderMap) return new ViewSlotItem(item.id, server, RecorderMap, panel);
  if (!(item instanceof Camera)) return undefined;
  const { sourceCamera, digitalPtzView: view } = item;
  const place = new ViewSlotItem(sourceCamera.id, server, Camera, panel, view?.kind);
  return Object.assign(place, { start: view?.start });
}
