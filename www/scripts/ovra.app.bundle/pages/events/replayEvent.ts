import { steadyNow } from '@brinmoor/chain';
import { without } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import { limitToOneSearch } from '../../libs/search/limitToOneSearch';
import { untilTrue } from '../../libs/untilTrue';
import ApplicationStore from '../../stores/ApplicationStore';
import AudioDeviceStore from '../../stores/AudioDeviceStore';
import { findTarget, findTargetCamera, lookForTarget } from '../../stores/aggregators/eventLinks';
import { findRaiser } from '../../stores/aggregators/findRaiser';
import { toListedItems } from '../../stores/aggregators/listedItems';
import { may, REFUSALS } from '../../stores/aggregators/may';
import CameraStore from '../../stores/CameraStore';
import ClockStore from '../../stores/ClockStore';
import { getLinkSideKey } from '../../stores/eventMonitoring/linkSides';
import PermissionsStore from '../../stores/PermissionsStore';
import { AudioDevice } from '../../types/AudioDevice';
import { toCamera } from '../../types/Camera';
import type { ReceivedEvent } from '../../types/Occurrence';
import { Permission } from '../../types/Permission';
import { isCamera, type SearchItem } from '../../types/SearchItem';
import { searchAround } from '../../utils/search/searchAround';

/** What an event shows, as far as it can have been recorded. Of a preset, that is all that the camera has seen. */
function findRecorded(event: KZWEB2.EventMonitorLinkEvent): readonly SearchItem[] {
  const camera = findTargetCamera(event);
  if (camera) return toListedItems([toCamera(camera)]);
  const target = findTarget(event);
  switch (target?.kind) {
    case 'view':
      return toListedItems(target.view.items.flatMap(findViewItem));
    case 'audio':
      return [new AudioDevice(target.device)];
    default:
      return [];
  }
}

function findViewItem({ type, id, serverInstance: server }: KZWEB2.ViewSlotItem): readonly SearchItem[] {
  const camera = server && type === KZWEB2.Camera && CameraStore.getSourceCameraById(server, id);
  if (camera) return [toCamera(camera)];
  const device = server && type === KZWEB2.AudioDevice && AudioDeviceStore.getAudioDevice(server, id);
  return device ? [new AudioDevice(device)] : [];
}

/** One search may hold only a part of a view. The camera that has raised the event comes in front where it would be left out. */
function withRaiser(
  event: KZWEB2.EventMonitorLinkEvent,
  items: readonly SearchItem[],
): readonly SearchItem[] {
  const isRaiser = findRaiser(event);
  if (!isRaiser) return items;
  const raiser = items.filter(isCamera).find(isRaiser);
  const isThere = limitToOneSearch(items).some((item) => isCamera(item) && isRaiser(item));
  return !raiser || isThere ? items : [raiser, ...without(items, raiser)];
}

/** Whether the user may search what an event shows. While nobody knows what that is, any recorder will do. */
export function mayReplay(event: KZWEB2.EventMonitorLinkEvent): boolean {
  const items = findRecorded(event);
  if (items.length > 0) return items.some((item) => may('search', item));
  return PermissionsStore.getAppPermissions().hasPermission(Permission.search.base);
}

/** Milliseconds by which the clock of what is searched is ahead of that of the event: a link may lead to another recorder. */
function findShift({ eventLink }: KZWEB2.EventMonitorLinkEvent, [first]: readonly SearchItem[]): number {
  const leadOf = (serverKey: string | undefined) => ClockStore.getLead(serverKey) ?? 0;
  return leadOf(first?.serverKey) - leadOf(eventLink?.source ? getLinkSideKey(eventLink.source) : undefined);
}

const NOWHERE = KZ.N_('The recordings of this event cannot be found.');
const OUT_OF_REACH = KZ.N_('What an event was to show is out of reach.');

/** Milliseconds for which the user waits at most while recorders are asked for what an event shows. */
const PATIENCE = 5000;

/** Plays what was recorded around an event, which counts as read from then on. */
export async function replayEvent({ event, from, time }: Omit<ReceivedEvent, 'acknowledged'>): Promise<void> {
  EventMonitoringActions.acknowledgeReceivedEvent(event);
  const since = steadyNow();
  const { pageId } = ApplicationStore.getCurrentPageInfo();
  const isSettled = () => findRecorded(event).length > 0 || lookForTarget(event, since).kind !== 'awaited';
  if (!isSettled()) await untilTrue(isSettled, PATIENCE);
  if (ApplicationStore.getCurrentPageInfo().pageId !== pageId) return; // they have turned to something else
  const recorded = findRecorded(event);
  const allowed = recorded.filter((item) => may('search', item));
  const items = withRaiser(event, allowed);
  const shift = findShift(event, items);
  const byTarget = (date: Date) => new Date(date.getTime() + shift);
  if (items.length > 0) searchAround(items, byTarget(from), byTarget(time));
  else if (recorded.length > 0) ApplicationActions.setSnackbar({ message: KZ._(REFUSALS.search) });
  else ApplicationActions.setSnackbar({ message: KZ._(isSettled() ? NOWHERE : OUT_OF_REACH) });
}
