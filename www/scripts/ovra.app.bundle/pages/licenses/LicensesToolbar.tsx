import { BackButton } from '../../header/BackButton';
import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';

/** @param id that of the list */
export const LicensesToolbar = ({ id, ...others }: ToolbarProps & { id: string }) => (
  <Toolbar
    left={[<BackButton key="back" />]}
    title={KZ._('Open Source Software')}
    right={[<ListHeaderSortButton key="sort" id={id} />]}
    {...others}
  />
);
