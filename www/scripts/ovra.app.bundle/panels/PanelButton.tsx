import { PlaybackState } from '@brinmoor/renderer';
import type { Ref } from 'react';
import { formatString } from '../libs/UiUtils';
import { useStores } from '../libs/useStores';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import { hasMotion } from '../stores/aggregators/hasMotion';
import { getAwaitedCamera } from '../stores/aggregators/liveCameras';
import { nameInPlace } from '../stores/aggregators/placeOf';
import CameraStore from '../stores/CameraStore';
import PanelStore from '../stores/PanelStore';
import { type Camera, recorderCameraOf } from '../types/Camera';
import styles from './Panel.module.css';

type PanelButtonProps = {
  groupId: string;
  slot: number;
  camera?: Camera;
  /** Set where fingers enlarge the picture: `active` once they have, so that they move it as well. */
  zoom?: 'possible' | 'active';
  ref: Ref<HTMLButtonElement>;
};

/** What takes the touches of a panel. It lies over the picture and is named by what can be seen there. */
export function PanelButton({ groupId, slot, camera, zoom, ref }: PanelButtonProps) {
  const { name, isChoosing } = useStores(() => ({
    name: camera ? describePanel(camera, groupId, slot) : describeFreePanel(groupId, slot),
    isChoosing: PanelStore.getSelections(groupId).length > 0,
  }));
  return (
    <button
      ref={ref}
      type="button"
      className={styles.button}
      aria-label={name}
      inert={isChoosing} // panels are ticked now, and none takes the focus
      data-no-hover
      data-slot={slot}
      data-zoom={zoom}
      data-swiped={zoom === 'active' || undefined} // by which the page leaves its swipes alone
    />
  );
}

function describeFreePanel(groupId: string, slot: number): string {
  const awaited = groupId === PanelGroupTypes.live ? getAwaitedCamera(slot) : undefined;
  if (awaited) return awaited.state === 'loading' ? KZ._('Loading…') : awaited.reason;
  return PanelStore.isCameraAwaited(groupId, slot) ? KZ._('Not available') : KZ._('Empty panel');
}

function describePanel(camera: Camera, groupId: string, slot: number): string {
  const source = recorderCameraOf(camera);
  const name = source ? nameInPlace(source) : camera.name;
  // What the camera reports now says nothing of its recordings.
  if (groupId === PanelGroupTypes.search) return name;
  const state = PanelStore.getPlaybackState(groupId, slot);
  const isOn = !source?.disabled;
  if (isOn && !CameraStore.hasVideo(camera)) return formatString(KZ._('{0}, video loss'), [name]);
  if (state !== undefined && state !== PlaybackState.ok) {
    return formatString(KZ._('{0}, no live picture'), [name]);
  }
  return hasMotion(camera) ? formatString(KZ._('{0}, motion'), [name]) : name;
}
