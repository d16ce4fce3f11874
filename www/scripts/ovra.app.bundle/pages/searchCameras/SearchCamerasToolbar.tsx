import { BackButton } from '../../header/BackButton';
import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';

type SearchCamerasToolbarProps = ToolbarProps & {
  /** The list that it sorts. */
  id: string;
};

export const SearchCamerasToolbar = ({ id, ...others }: SearchCamerasToolbarProps) => (
  <Toolbar
    title={KZ._('Select Camera')}
    left={[<BackButton key="back" />]}
    right={[<ListHeaderSortButton key="sort" id={id} />]}
    {...others}
  />
);
