import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import { Icons } from '../../common/icons/Icons';
import { ListIconPrimary } from '../../common/list/ListIcon';
import { ListItem } from '../../common/list/ListItem';
import { PageTypes } from '../../libs/PageTypes';
import { dateTimeText } from '../../libs/UiUtils';
import type { SearchHistoryRecord } from '../../stores/SearchSelectionStore';
import { AudioDevice } from '../../types/AudioDevice';
import type { Camera } from '../../types/Camera';

/** A stored search with what is left of its sources, at least one. */
export type PreviousSearch = Omit<SearchHistoryRecord, 'items'> & {
  sources: readonly (Camera | KZWEB2.AudioDevice)[];
};

/** A tap sets the search up again. */
export function PreviousSearchItem({ item }: { item: PreviousSearch }) {
  const start = new Date(item.start);
  const items = item.sources.map((source) =>
    source instanceof KZWEB2.AudioDevice ? new AudioDevice(source) : source,
  );
  const [first] = items;
  const setUp = () => {
    SearchSelectionActions.setSearchDate({ start, useServerTime: item.useServerTime });
    SearchSelectionActions.setItems(items);
    ApplicationActions.changePage(PageTypes.searchSelection);
  };
  return (
    <ListItem
      left={<ListIconPrimary icon={Icons.search} />}
      lines={[
        items.map(({ name }) => name).join(', '),
        `${first?.server} (${first?.service})`,
        dateTimeText(start),
      ]}
      onTap={setUp}
    />
  );
}
