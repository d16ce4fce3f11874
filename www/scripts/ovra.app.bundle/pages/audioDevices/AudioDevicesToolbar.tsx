import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';

type AudioDevicesToolbarProps = ToolbarProps & {
  /** The list that it sorts. */
  id: string;
};

export const AudioDevicesToolbar = ({ id, ...others }: AudioDevicesToolbarProps) => (
  <Toolbar
    title={KZ._('Audio Devices')}
    left={[<MenuButton key="audio-devices-menu" />]}
    right={[<ListHeaderSortButton key="audio-devices-sort" id={id} />]}
    {...others}
  />
);
