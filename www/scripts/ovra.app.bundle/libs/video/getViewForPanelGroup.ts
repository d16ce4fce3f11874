import * as KZWEB2 from '../../../api-v2';
import { recorderCameraOf } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';
import { LayoutTypes } from './LayoutTypes';

/** What a panel group shows as a view of the web service, which can be sent to others. */
export function getViewForPanelGroup(
  layout: KZWEB2.Layout = LayoutTypes[0],
  cameras: readonly LiveCamera[] = [],
  audio?: KZWEB2.AudioDevice,
): KZWEB2.View {
  const items = cameras.flatMap(({ camera, slot }) => {
    const source = recorderCameraOf(camera);
    if (!source) return [];
    const { sourceCamera, server, digitalPtzType } = source;
    return new KZWEB2.ViewSlotItem(`${sourceCamera.id}`, server, KZWEB2.Camera, slot, digitalPtzType);
  });
  const sound = audio ? [new KZWEB2.ViewSlotItem(audio.id, audio.server, KZWEB2.AudioDevice)] : [];
  const folder = new KZWEB2.ViewFolder(0, '', 0);
  return new KZWEB2.View('', folder, [...items, ...sound], layout.length, layout, 0);
}
