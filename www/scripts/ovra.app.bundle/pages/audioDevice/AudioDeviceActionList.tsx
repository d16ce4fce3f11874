/*
 * Turns what is possible with one audio device into list rows: listening and talking on this page,
 * the same on the live page, and a search row with its choices as children. The conditions are
 * read through useStores, so rows come and go as the stores change. A row that isn't possible
 * leaves false in its place, which is filtered out before the list sees it.
 */
import type * as KZWEB2 from '../../../api-v2';
import { Icons } from '../../common/icons/Icons';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { ListIconPrimary } from '../../common/list/ListIcon';
import { ParentListItem } from '../../common/list/ParentListItem';
import { useStores } from '../../libs/useStores';
import { may } from '../../stores/aggregators/may';
import { isAudioSearchable } from '../../stores/aggregators/searchableAudio';
import HostDeviceStore from '../../stores/HostDeviceStore';
import { searchDurations } from '../../utils/search/quickSearch';
import { CustomSearchItem, SearchDurationItem } from './searchItems';
import { ListenItem, ListenLiveItem, type SoundItemProps, TalkItem, TalkLiveItem } from './soundItems';

/** What can be done with an audio device, as far as this device, its web service and its recorder allow. */
export function AudioDeviceActionList(props: SoundItemProps) {
  const { audioDevice } = props;
  const canPlay = useStores(HostDeviceStore.getAudioPlaybackSupported) && audioDevice.supportsInput;
  const canTalk = useStores(() => may('talk', audioDevice));
  const canSearch = useStores(() => isAudioSearchable(audioDevice) && may('search', audioDevice));
  // The hook stands first because a false canPlay before it would skip the call, and hooks must
  // run in the same order on each render.
  const canListen = useStores(() => may('listen', audioDevice)) && canPlay;

  const rows: (ListEntry | false)[] = [
    canListen && { key: 'audio-listen', content: () => <ListenItem {...props} /> },
    canTalk && { key: 'audio-talk', content: () => <TalkItem {...props} /> },
    canListen && { key: 'audio-listen-live', content: () => <ListenLiveItem {...props} /> },
    canTalk && { key: 'audio-talk-live', content: () => <TalkLiveItem {...props} /> },
    canPlay && canSearch && createSearchRow(audioDevice),
  ];
  return <List id="audio-device-action-list" items={rows.filter((row) => row !== false)} />;
}

/**
 * It may stand below the component that uses it, as that runs only once the module has been
 * evaluated.
 */
const createSearchRow = (audioDevice: KZWEB2.AudioDevice): ListEntry => ({
  key: 'audio-search',
  content: ({ key }, listId) => (
    <ParentListItem
      id={key}
      listId={listId}
      left={<ListIconPrimary icon={Icons.search} />}
      lines={[KZ._('Search audio')]}
    />
  ),
  children: [
    ...searchDurations.map((duration) => ({
      key: `audio-search-duration-${duration}`,
      // The duration keeps the keys of the siblings apart: 300 gives audio-search-duration-300.
      content: () => <SearchDurationItem audioDevice={audioDevice} duration={duration} />,
    })),
    { key: 'audio-search-custom-duration', content: () => <CustomSearchItem audioDevice={audioDevice} /> },
  ],
});
