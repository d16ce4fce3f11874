import ApplicationActions from '../../actions/ApplicationActions';
import { Icons } from '../../common/icons/Icons';
import { type PageType, PageTypes } from '../../libs/PageTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import type { OwnedItemProps } from '../OwnedItemProps';
import { ToolbarItem } from '../ToolbarItem';

/** The page that lists the presets of a group's camera in focus. */
const PAGES: Readonly<Record<string, PageType>> = {
  [PanelGroupTypes.live]: PageTypes.liveFocusPtzPresets,
  [PanelGroupTypes.search]: PageTypes.searchFocusPtzPresets,
  [PanelGroupTypes.videoPush]: PageTypes.videoPushFocusPtzPresets,
};

type PtzPresetsButtonProps = OwnedItemProps & { groupId: string; disabled?: boolean };

/** Leads to the presets of the camera in focus, be it one with a motor or a digital-PTZ view. */
export function PtzPresetsButton({ groupId, onTap, ...others }: PtzPresetsButtonProps) {
  const openPresets = () => {
    onTap?.();
    const page = PAGES[groupId];
    if (page) ApplicationActions.changePage(page);
  };
  return <ToolbarItem {...others} icon={Icons.ptzPresets} title={KZ._('PTZ Presets')} onTap={openPresets} />;
}
