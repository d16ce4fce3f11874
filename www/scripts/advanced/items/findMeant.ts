import { Camera } from '../../api-v2/video/Camera';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import { subscribe } from '../core/bus';
import { isSameMap } from '../core/isSameMap';
import type { MessageName } from '../core/messages';
import { oncePerTask } from '../core/oncePerTask';
import type { Chosen, PanelItem } from '../core/records';
import { mode } from '../core/types';
import { state } from '../state/state';
import { followNames } from './followNames';
import { keyOf } from './keyOf';
import { listShown } from './listShown';

type Shown<Item extends PanelItem> = { readonly panel: number; readonly item: Item };

/**
 * The panel that is meant by a tool which acts on one at a time: the one that fills the room, and then no other; else, of those
 * that the tool has a use for, the one that the user has chosen last, wherever its item is by now; else the first. So every
 * such tool asks here, each time that it is used. What a system reports, or that it is out of reach, changes nothing of that: a
 * tool has a use for what it can only act on later, too.
 * @param offers whether the tool has a use for what a panel shows. One that can't say which camera it acts on leaves this out,
 * and doesn't turn to another one than the user has chosen.
 * @param wanted what is looked for first, where that isn't just what the user has chosen
 */
export function findMeant<Item extends PanelItem>(
  offers: (item: PanelItem) => item is Item = (_item): _item is Item => true,
  wanted: readonly Chosen[] = state.currentPanelItems.chosen,
): Shown<Item> | undefined {
  if (state.modes.main === mode.configuration) return undefined; // the panels are hidden
  const offered = listShown().filter((shown): shown is Shown<Item> => offers(shown.item));
  for (const chosen of wanted) {
    const places = offered.filter(({ item }) => isSame(item, chosen.item));
    const found = places.find(({ panel }) => panel === chosen.panel) ?? places[0];
    if (found) return found;
  }
  return offered[0];
}

/** Whatever may lead to another answer. */
const changes = [
  'selectedPanel',
  'panelZoomed',
  'panelAttachedItem',
  'panelDetachedItem',
  'panelDigitalPtzCreated',
  'digitalPtzLost',
  'panelLayoutChanged',
  'modeChange',
  'serverCamerasUpdated',
  // With them come the user's rights.
  'serverLoaded',
  'serverListRenewed',
] as const satisfies readonly MessageName[];

/**
 * Calls when another panel may be meant, or its camera has another name, once the running task is over: a camera that changes its
 * panel is nowhere meanwhile.
 */
export function followMeant(onChange: () => void): void {
  followNames(onChange);
  const changeSoon = oncePerTask(onChange);
  for (const name of changes) subscribe(name, changeSoon);
}

/** A digital-PTZ view shows its camera as well. */
function isSame(one: PanelItem, other: PanelItem): boolean {
  if (one instanceof Camera && other instanceof Camera)
    return keyOf(one.sourceCamera) === keyOf(other.sourceCamera);
  if (one instanceof RecorderMap && other instanceof RecorderMap) return isSameMap(one, other);
  return one === other;
}
