import { BackButton } from '../../header/BackButton';
import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';

type PtzPresetsToolbarProps = ToolbarProps & {
  /** The list that it sorts. */
  id: string;
};

export const PtzPresetsToolbar = ({ id, ...others }: PtzPresetsToolbarProps) => (
  <Toolbar
    title={KZ._('PTZ Presets')}
    left={[<BackButton key="presets-back" />]}
    right={[<ListHeaderSortButton key="presets-sort" id={id} />]}
    {...others}
  />
);
