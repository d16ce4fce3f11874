/*
 * List rows that search the sound of one device. One stores its duration and searches at once, the
 * other stores 0 and leads to the setup of a search. Both wrap the device of the API in the
 * application's own type for the search.
 */
import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import { ListItem } from '../../common/list/ListItem';
import { durationText } from '../../libs/numberTexts';
import { AudioDevice } from '../../types/AudioDevice';
import { searchLast } from '../../utils/search/quickSearch';
import { setUpSearch } from '../../utils/search/setUpSearch';

type SearchDurationItemProps = {
  audioDevice: KZWEB2.AudioDevice;
  /** In seconds. */
  duration: number;
};

/** Searches what was heard in the last minutes. */
export const SearchDurationItem = ({ audioDevice, duration }: SearchDurationItemProps) => (
  <ListItem
    lines={[durationText(duration)]}
    onTap={() => {
      ApplicationActions.searchDurationSelected(duration);
      searchLast(duration, [new AudioDevice(audioDevice)]);
    }}
  />
);

type CustomSearchItemProps = {
  audioDevice: KZWEB2.AudioDevice;
  /** Translated or not. */
  text?: string;
};

/** Leads to where any other search is set up. */
export const CustomSearchItem = ({ audioDevice, text = KZ.N_('Custom') }: CustomSearchItemProps) => (
  <ListItem
    lines={[KZ._(text)]}
    onTap={() => {
      // Without this, a span tapped earlier, such as 300 for five minutes, would stay selected.
      ApplicationActions.searchDurationSelected(0);
      setUpSearch([new AudioDevice(audioDevice)]);
    }}
  />
);
