import { BackButton } from '../../header/BackButton';
import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';

type PushNotifyProfilesToolbarProps = ToolbarProps & {
  /** The list that it sorts. */
  id: string;
};

export const PushNotifyProfilesToolbar = ({ id, ...others }: PushNotifyProfilesToolbarProps) => (
  <Toolbar
    title={KZ._('Event Monitor Profiles')}
    left={[<BackButton key="back" />]}
    right={[<ListHeaderSortButton key="sort" id={id} />]}
    {...others}
  />
);
