/*
 * Gives the views page its title and buttons; the props are spread last, so whatever they hold
 * wins over these defaults.
 */
import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { ListToolbar, type ListToolbarProps } from '../../header/ListToolbar';
import { AddViewButton } from './AddViewButton';

export const ViewsToolbar = (props: ListToolbarProps) => (
  <ListToolbar
    title={KZ._('Views')}
    right={[<AddViewButton key="add" />, <ListHeaderSortButton key="sort" id={props.id} />]}
    {...props}
  />
);
