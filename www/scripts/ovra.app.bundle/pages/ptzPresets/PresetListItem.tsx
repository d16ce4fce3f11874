import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import CameraActions from '../../actions/CameraActions';
import { Icons } from '../../common/icons/Icons';
import { ListIconPrimary } from '../../common/list/ListIcon';
import { ListItem } from '../../common/list/ListItem';
import { matchesText } from '../../common/list/listState';
import { PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import type { Camera } from '../../types/Camera';

export type PresetListItemProps = { camera: Camera; preset: KZWEB2.PtzPreset };

/** A stored position of a camera. A tap sends the camera there, and the user back to its picture. */
export const PresetListItem = ({ camera, preset }: PresetListItemProps) => (
  <ListItem
    left={<ListIconPrimary icon={Icons.ptzPresets} />}
    lines={[preset.name]}
    onTap={() => {
      CameraActions.recallPtzPreset({ camera, preset });
      ApplicationActions.changePage(ApplicationStore.getPreviousPage() ?? PageTypes.live);
    }}
  />
);

PresetListItem.containsText = ({ preset }: Pick<PresetListItemProps, 'preset'>, text: string): boolean =>
  matchesText([preset.name], text);
