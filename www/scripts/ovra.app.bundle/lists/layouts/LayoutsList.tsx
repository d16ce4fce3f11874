/*
 * Lists the layouts that the device offers and marks those in use. They come from getLayouts in
 * the form that suits the page, pass the scroll view choice and then the text filter, and become
 * rows that hand their layout to onItemTap.
 */
import type * as KZWEB2 from '../../../api-v2';
import { DefaultEmptyList } from '../../common/list/DefaultEmptyList';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { ListHeader } from '../../common/list/ListHeader';
import { useListState } from '../../common/list/listState';
import { isScrollViewName } from '../../libs/video/PanelGroupUtils';
import { getPageDimensions } from '../../stores/container/common';
import { useContainer } from '../../stores/container/useContainer';
import { LayoutListItem, type LayoutListItemProps } from './LayoutListItem';
import { getLayouts, isSameLayout } from './offeredLayouts';

type LayoutsListProps = {
  id: string;
  /** Those in use. */
  selectedItems: readonly KZWEB2.Layout[];
  /** Gets the layout as it is listed: on a page that is taller than wide, in the form for that. */
  onItemTap: (layout: KZWEB2.Layout) => void;
  /** False where the one long list of panels is no choice. */
  hasScrollView?: boolean;
};

type LayoutRow = ListEntry<{ source: LayoutListItemProps }>;

/** The layouts that this device offers. */
export function LayoutsList({ id, selectedItems, onItemTap, hasScrollView = true }: LayoutsListProps) {
  const { filterText } = useListState(id);
  // The selector returns just a boolean, so a resize matters only when it turns the page: 800 by
  // 600 and 900 by 600 both give false, 600 by 800 gives true. A square page is not upright.
  const isUpright = useContainer((state) => {
    const { width, height } = getPageDimensions(state);
    return height > width;
  });
  // The scroll view goes before anything is counted, so the header's total covers only layouts
  // that can be chosen here.
  const layouts = getLayouts(isUpright).filter(({ name }) => hasScrollView || !isScrollViewName(name));
  const filtered = layouts.filter((layout) => LayoutListItem.containsText({ layout }, filterText));
  // A layout counts as selected by isSameLayout and not by identity, so the mark stays when the
  // page is turned.
  const rows = filtered.map(
    (layout): LayoutRow => ({
      key: `layout-list-item=${layout.name}-${layout.length}`,
      content: drawRow,
      source: {
        layout,
        selected: selectedItems.some((selected) => isSameLayout(selected, layout)),
        onTap: onItemTap,
      },
    }),
  );

  const header = (
    <ListHeader
      id={id}
      displayed={filtered.length}
      total={layouts.length}
      texts={{
        filteredContent: KZ._('Displaying {0} of {1} layouts.'),
        totalContent: KZ._('Displaying {0} layouts.'),
        totalContentSingle: KZ._('Displaying {0} layout.'),
      }}
    />
  );
  return <List id={id} header={header} items={rows} noItems={<NoLayouts />} />;
}

/**
 * It stands outside the component, so content is the same function in each render, and what
 * differs between rows is in source.
 */
const drawRow: LayoutRow['content'] = ({ source }) => <LayoutListItem {...source} />;

const NoLayouts = () => (
  <DefaultEmptyList
    header={KZ.N_('No Available layouts')}
    body={KZ.N_('There are no layouts available for the current selection.')}
  />
);
