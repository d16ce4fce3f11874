import { stateContainer } from '../../stores/container';
import { getListItemExpanded, toggleExpandListItems } from '../../stores/container/list';
import { useContainer } from '../../stores/container/useContainer';
import { ListItem, type ListItemProps } from './ListItem';

type ParentListItemProps = Omit<ListItemProps, 'onTap' | 'isExpanded'> & {
  /** The key of the record whose children the row shows and hides. */
  id: string;
  listId: string;
};

/** A row that opens and closes what lies below it. */
export function ParentListItem({ id, listId, ...others }: ParentListItemProps) {
  const isExpanded = useContainer((state) => getListItemExpanded(state, listId, id));
  const toggle = () => void stateContainer.dispatch(toggleExpandListItems(listId, [id]));
  return <ListItem {...others} isExpanded={isExpanded} onTap={toggle} />;
}
