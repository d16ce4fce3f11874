/*
 * Ties a filter box to the shared state: the list's text is read from the container, and what is
 * typed is dispatched there, to come back as the box's text.
 */
import { stateContainer } from '../../stores/container';
import { filterList, getListFilter } from '../../stores/container/list';
import { useContainer } from '../../stores/container/useContainer';
import { FilterBox } from './FilterBox';

/** The filter box of a list. */
export function ListFilter({ id, className }: { id: string; className?: string }) {
  const text = useContainer((state) => getListFilter(state, id));
  const onChange = (typed: string) => void stateContainer.dispatch(filterList(id, typed));
  return <FilterBox text={text} onChange={onChange} className={className} />;
}
