/*
 * Puts the way back on the left of the tool bar, and sorting, the timeline and a new search on the
 * right. The items stand in arrays, so each needs a key.
 */
import { BackButton } from '../../header/BackButton';
import { NewSearchButton } from '../../header/NewSearchButton';
import { Toolbar } from '../../header/Toolbar';
import { SortBinaryButton } from './SortBinaryButton';
import { TimelineSearchButton } from './TimelineSearchButton';

export const ListSearchToolbar = () => (
  <Toolbar
    left={[<BackButton key="list-search-back" />]}
    right={[
      <SortBinaryButton key="list-search-sort" />,
      <TimelineSearchButton key="list-search-timeline-search" />,
      <NewSearchButton key="list-search-new-search" />,
    ]}
  />
);
