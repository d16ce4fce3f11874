import * as KZWEB2 from '../../../api-v2';
import { recorderCameraOf } from '../../types/Camera';
import {
  type ClientView,
  type ClientViewItem,
  type ItemReference,
  toAudioMember,
} from '../../types/ClientView';
import type { LiveCamera } from '../../types/LiveCamera';
import { getServerKey } from '../../types/StoreUtils';

/** Whether a layout or a view is the one long list of panels. Only its name tells. */
export const isScrollViewName = (name: string): boolean => name.includes('ScrollView');

/** The layout that shows a view. There is no catalogue of layouts yet: it is a grid of as many panels, unplaced. */
export function getViewLayout({ name, layout }: Pick<KZWEB2.View, 'name' | 'layout'>): KZWEB2.Layout {
  const length = Math.max(layout, 1);
  if (isScrollViewName(name)) return new KZWEB2.Layout('ScrollView Layout', 1, length, length);
  const columns = Math.ceil(Math.sqrt(length));
  const rows = Math.ceil(length / columns);
  return new KZWEB2.Layout(`${columns}x${rows}`, columns, rows, length);
}

type PanelContent = {
  layout?: KZWEB2.Layout;
  cameras: readonly LiveCamera[];
  audioInput?: KZWEB2.AudioDevice;
  audioOutput?: KZWEB2.AudioDevice;
};

/** What a panel group shows, in the form in which it is stored. Without a layout it has a single panel. */
export function getClientViewForPanelGroup(name: string, content: PanelContent): ClientView {
  const { layout, cameras, audioInput, audioOutput } = content;
  return {
    name,
    size: layout?.length ?? 1,
    items: cameras.flatMap((shown) => toItem(shown) ?? []),
    ...toAudioMember(audioInput && toReference(audioInput), audioOutput && toReference(audioOutput)),
  };
}

function toItem({
  camera,
  slot,
  roi,
  digitalPtzType,
  digitalPtzRect,
}: LiveCamera): ClientViewItem | undefined {
  const source = recorderCameraOf(camera);
  if (!source) return undefined;
  const item = {
    index: slot,
    ...toReference(source.sourceCamera),
    type: KZWEB2.ViewSlotItemTypes.camera,
  };
  const type = source.digitalPtzType ?? digitalPtzType ?? (roi && KZWEB2.digitalPtzTypes.normal);
  return type ? { ...item, digitalPtz: { type, ...(digitalPtzRect ?? roi) } } : item;
}

const toReference = ({ server, id }: KZWEB2.Camera | KZWEB2.AudioDevice): ItemReference => ({
  serverKey: getServerKey(server),
  item: id,
});
