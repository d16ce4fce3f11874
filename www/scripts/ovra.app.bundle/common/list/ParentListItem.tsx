import store from '../../stores/container';
import { toggleExpandListItems } from '../../stores/container/list';
import { ListItem, type ListItemProps } from './ListItem';

type ParentListItemProps = Omit<ListItemProps, 'onTap'> & {
  /** The key of the record whose children the row shows and hides. */
  id: string;
  listId: string;
};

/** A row that opens and closes what lies below it. */
export const ParentListItem = ({ id, listId, ...others }: ParentListItemProps) => (
  <ListItem {...others} onTap={() => store.dispatch(toggleExpandListItems(listId, [id]))} />
);
