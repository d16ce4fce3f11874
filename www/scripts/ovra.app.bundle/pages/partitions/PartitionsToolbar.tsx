import { ListToolbar, type ListToolbarProps } from '../../header/ListToolbar';

export const PartitionsToolbar = (props: ListToolbarProps) => (
  <ListToolbar title={KZ._('Partitions')} {...props} />
);
