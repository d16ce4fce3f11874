import type * as KZWEB2 from '../../../api-v2';
import { Camera, recorderCameraOf } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';
import { getAudioDeviceKey, isOwnedBy } from '../../types/StoreUtils';
import type { PanelGroup } from './PanelGroup';

export const withCameras = (group: PanelGroup, cameras: readonly LiveCamera[]): PanelGroup => ({
  ...group,
  cameras: cameras.toSorted((one, other) => one.slot - other.slot),
});

/** The group with another name for one camera. A panel may show an older record of it than its recorder has listed. */
export function withCameraName(group: PanelGroup, cameraKey: string, name: string): PanelGroup {
  const rename = (shown: LiveCamera): LiveCamera => {
    const source = recorderCameraOf(shown.camera);
    if (!source || shown.camera.key !== cameraKey) return shown;
    source.name = name;
    return { ...shown, camera: new Camera(source, shown.camera.children) };
  };
  return { ...group, cameras: group.cameras.map(rename), focus: group.focus && rename(group.focus) };
}

/** Cameras for which the layout has no panel go. */
export const withLayout = (group: PanelGroup, layout: KZWEB2.Layout): PanelGroup => ({
  ...group,
  layout,
  cameras: group.cameras.filter(({ slot }) => slot < layout.length),
});

/** The group without the cameras and audio devices of some recorders and web services. */
export function withoutItemsOf(group: PanelGroup, ownerKeys: readonly string[]): PanelGroup {
  const stays = ({ camera }: LiveCamera) => !isOwnedBy(camera.key, ownerKeys);
  const keep = (device?: KZWEB2.AudioDevice) =>
    device && isOwnedBy(getAudioDeviceKey(device), ownerKeys) ? undefined : device;
  return {
    ...group,
    cameras: group.cameras.filter(stays),
    focus: group.focus && stays(group.focus) ? group.focus : undefined,
    audioInput: keep(group.audioInput),
    audioOutput: keep(group.audioOutput),
  };
}

/** Where a camera goes that was given no slot: behind the first run of cameras, or else to the beginning. */
export function findFreeSlot({ cameras, layout }: PanelGroup): number {
  const last = cameras.find(({ slot }, index) => cameras[index + 1]?.slot !== slot + 1);
  return last && last.slot + 1 < (layout?.length ?? 1) ? last.slot + 1 : 0;
}
