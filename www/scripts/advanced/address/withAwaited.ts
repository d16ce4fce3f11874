/*
 * Completes a live screen with what is still being waited for in the shared state, before it is
 * turned into an address. Awaited things take precedence over those shown, and the screen passed
 * in stays unchanged.
 */
import { Camera } from '../../api-v2/video/Camera';
import type { View } from '../../api-v2/video/View';
import type { ViewSlotItem } from '../../api-v2/video/viewItems';
import { ownId } from '../core/ownId';
import { panelItem } from '../core/types';
import { state } from '../state/state';
import type { LiveScreen, PanelEntry, ViewReference } from './Screen';

/** Adds what the user wants to see and isn't there yet, or any more, so that a reload doesn't lose it. */
export function withAwaited(shown: LiveScreen): LiveScreen {
  const { audioInput, view, zoomedPanel } = state.awaited;
  // Later entries of a map replace earlier ones, so an awaited item wins over a kept one in the
  // same panel.
  const items = new Map([...state.keptPlaces, ...state.awaited.items]);
  const present = shown.items.filter(({ panel }) => !items.has(panel));
  const awaited = Array.from(items, describeWaiting);
  // Sorting mends the order after joining: panels 0 and 2 shown and 1 awaited give 0, 1, 2. An
  // awaited zoom of panel 0 counts too, hence "??" there.
  return {
    ...shown,
    items: [...present, ...awaited].sort((one, other) => one.panel - other.panel),
    audioInput: audioInput ? { systemId: audioInput.server, itemId: audioInput.id } : shown.audioInput,
    view: view ? describeView(view) : shown.view,
    zoomedPanel: zoomedPanel ?? shown.zoomedPanel,
  };
}

const describeWaiting = ([panel, { serverId: systemId, id, type }]: [number, ViewSlotItem]): PanelEntry =>
  type === Camera
    ? { panel, systemId, itemId: id, kind: panelItem.camera }
    : { panel, systemId, itemId: ownId(id), kind: panelItem.map };

export function describeView({ name, folder, items }: View): ViewReference {
  // A system with several items in the view is named once, at its first place.
  const systemIds = items.map(({ serverId }) => serverId).filter((id) => id !== '');
  return { name, systemIds: [...new Set(systemIds)], folderId: folder?.id };
}
