import { PlaybackState } from '@brinmoor/renderer';
import type * as KZWEB2 from '../../../api-v2';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { findRaiser } from '../../stores/aggregators/findRaiser';
import CameraStore from '../../stores/CameraStore';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { isKept, isOver } from '../../stores/eventMonitoring/occurrences';
import PanelStore from '../../stores/PanelStore';
import { isInUse } from '../isInUse';

const { live } = PanelGroupTypes;

/* What the live page has of events at the moment. */

/** Whether the live page still shows an event that is over, while the next one waits for what it is to show. */
export function isShownOver(): boolean {
  const event = EventMonitoringStore.getShownEvent('picture');
  if (!event) return false;
  const occurrence = EventMonitoringStore.findOccurrence(event);
  return !occurrence || isOver(occurrence) || isKept(occurrence);
}

/** Whether an event stays past its end, since somebody zooms or steers there. Only the next one that comes takes its place. */
export function isEndAwaited(): boolean {
  const event = EventMonitoringStore.getShownEvent('picture');
  const progress = event && EventMonitoringStore.findOccurrence(event)?.progress;
  const hasEnded = progress?.kind === 'over' || progress?.kind === 'kept';
  if (!hasEnded || !EventMonitoringStore.getActiveProfileName() || !isInUse(live)) return false;
  const next = EventMonitoringStore.getState().active.picture;
  return next.kind !== 'event' || next.since <= progress.since;
}

/** The events that the live page lets the user see and hear. */
export function listShown(): readonly KZWEB2.EventMonitorLinkEvent[] {
  const picture = EventMonitoringStore.getShownEvent('picture');
  const seen = picture && hasPicture() && !isHidden(picture) ? picture : undefined;
  const heard = PanelStore.getEventInput() && EventMonitoringStore.getShownEvent('sound');
  return [seen, heard].flatMap((event) => event ?? []);
}

/** Whether the user looks closely at another camera, so that the panel of the one that has raised an event isn't in sight. */
export function isHidden(event: KZWEB2.EventMonitorLinkEvent): boolean {
  const focus = PanelStore.getFocusCamera(live)?.camera;
  const isRaiser = findRaiser(event);
  if (!focus || !isRaiser || isRaiser(focus)) return false;
  return PanelStore.getCameras(live).some(({ camera }) => isRaiser(camera));
}

/** Whether the live page shows some picture, or says for certain that there is none. */
export function hasPicture(): boolean {
  const cameras = PanelStore.getCameras(live);
  if (cameras.length === 0) return PanelStore.getAwaitedServerKeys(live).length === 0;
  return cameras.some(({ slot, camera }) => {
    const state = PanelStore.getPlaybackState(live, slot);
    return (
      state === PlaybackState.ok || state === PlaybackState.noVideoAvailable || !CameraStore.hasVideo(camera)
    );
  });
}
