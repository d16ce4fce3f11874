import type { ReactNode } from 'react';
import type { ListOption } from '../../libs/ListTypes';
import { type CountTexts, FilterCount } from './FilterCount';
import { ListFilter } from './ListFilter';
import { ListFilterSection } from './ListFilterSection';
import { ListSelectionMenu } from './ListSelectionMenu';

type ListHeaderProps = {
  /** The list's id. */
  id: string;
  /** How many rows there are. */
  displayed: number;
  /** How many there would be without a filter text. */
  total: number;
  texts: CountTexts;
  /** The entries of the menu; without them there is none. */
  selections?: readonly ListOption[];
  children?: ReactNode;
};

/** What stands above the rows of nearly every list: the filter, the count, the menu, and then what is its own. */
export const ListHeader = ({ id, displayed, total, texts, selections, children }: ListHeaderProps) => (
  <>
    <ListFilter id={id} />
    <ListFilterSection>
      <FilterCount displayed={displayed} total={total} {...texts} />
      {selections && <ListSelectionMenu id={id} listTypes={selections} />}
    </ListFilterSection>
    {children}
  </>
);
