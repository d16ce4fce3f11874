/*
 * Shows the audio devices of one list, narrowed step by step. The stores supply the devices for
 * the list's selection that the user has the right to, listAudioDevices keeps those that serve a
 * use of this list, and the filter text narrows what is left before toRows makes rows of it. The
 * rights and device support are read through useStores, so a change in a store runs the same chain
 * again.
 */
import { useEffect, useMemo } from 'react';
import ServerActions from '../../actions/ServerActions';
import { List } from '../../common/list/List';
import { ListHeader } from '../../common/list/ListHeader';
import { useListState } from '../../common/list/listState';
import { isSame, useStores } from '../../libs/useStores';
import { may } from '../../stores/aggregators/may';
import HostDeviceStore from '../../stores/HostDeviceStore';
import { showLists } from '../../utils/showLists';
import { AudioDeviceErrorItem } from './AudioDeviceErrorItem';
import { AudioDeviceListItem } from './AudioDeviceListItem';
import { listAudioDevices, type RowOptions, SEARCH_LIST, toRows } from './audioDeviceRows';
import { getAudioDevices, getMenuSelections } from './audioDeviceSelections';

type AudioDevicesListProps = RowOptions & {
  id: string;
  /** Lists what one can listen to. */
  displayInput?: boolean;
  /** Lists what one can talk to. */
  displayOutput?: boolean;
};

/** The microphones and speakers of all connected recorders, as far as this device and the user can do something with them. */
export function AudioDevicesList({
  id,
  displayInput = false,
  displayOutput = false,
  ...options
}: AudioDevicesListProps) {
  const { filterText, sort } = useListState(id);
  useEffect(() => showLists([ServerActions.fetchAudioDevices]), []);
  // The same right picks the devices and the servers offered in the menu, so the two must not be
  // given different ones.
  const right = id === SEARCH_LIST ? 'search' : 'listen';
  const chosen = useStores(() => getAudioDevices(id, sort).filter((device) => may(right, device)), isSame);
  const selections = useStores(() => getMenuSelections(right));
  const canListen = useStores(HostDeviceStore.getAudioPlaybackSupported);
  const canTalk = useStores(HostDeviceStore.getAudioCaptureSupported);
  // What a microphone picks up is played here, so listing inputs depends on playback support and
  // not on capture.
  const listening = displayInput && canListen;
  // These must be filtered out of chosen and not fetched anew: listAudioDevices and toRows look
  // devices up with includes, which compares by identity.
  const talkable = useStores(
    () => (displayOutput ? chosen.filter((device) => may('talk', device)) : []),
    isSame,
  );

  const { selectedOutputs } = options;
  // A caller that passes a new selectedOutputs array at each render makes this run each time. With
  // displayInput off, a chosen speaker that the user may not talk to still stays in the result.
  const devices = useMemo(
    () => listAudioDevices(chosen, { listening, talkable, selectedOutputs }),
    [chosen, listening, talkable, selectedOutputs],
  );
  const filtered = devices.filter((audioDevice) =>
    AudioDeviceListItem.containsText({ audioDevice }, filterText),
  );

  const header = (
    <ListHeader
      id={id}
      displayed={filtered.length}
      total={devices.length}
      texts={{
        filteredContent: KZ._('Displaying {0} of {1} audio devices.'),
        totalContent: KZ._('Displaying {0} audio devices.'),
        totalContentSingle: KZ._('Displaying {0} audio device.'),
      }}
      selections={selections}
    />
  );
  const noItems = (
    <AudioDeviceErrorItem
      total={devices.length}
      devicePlaybackSupported={canListen}
      deviceCaptureSupported={canTalk}
    />
  );
  return <List id={id} header={header} items={toRows(filtered, talkable, options)} noItems={noItems} />;
}
