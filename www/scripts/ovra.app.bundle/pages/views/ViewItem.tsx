/*
 * Draws a recorder's view as a list row that opens on the live page when tapped, with one function
 * giving both the three lines on show and the text that the filter searches.
 */
import * as KZWEB2 from '../../../api-v2';
import { describeCounts } from '../../common/list/describeCounts';
import { matchesText } from '../../common/list/listState';
import { useStores } from '../../libs/useStores';
import { nameOwner } from '../../stores/aggregators/placeOf';
import ViewStore from '../../stores/ViewStore';
import { showViewOnLive } from '../../utils/showOnLive';
import { ViewListItem } from './ViewListItem';

type ViewItemProps = { view: KZWEB2.View };

/** A view of the recorders. */
export const ViewItem = ({ view }: ViewItemProps) => (
  <ViewListItem view={view} lines={useStores(() => describe(view))} onTap={() => showViewOnLive(view)} />
);

// Whatever is neither a camera nor an audio device counts as unsupported: of 4 items with 2
// cameras and 1 audio device, 4 - 2 - 1 = 1 is left over. An empty result of describeCounts is
// replaced by 'No items'.
ViewItem.summaryText = ({ items }: KZWEB2.View): string => {
  const count = (isCounted: (type: KZWEB2.ViewSlotItem['type']) => boolean) =>
    items.filter(({ type }) => isCounted(type)).length;
  const cameras = count((type) => type === KZWEB2.Camera);
  const audioDevices = count((type) => type === KZWEB2.AudioDevice);
  return (
    describeCounts(
      { count: cameras, one: KZ._('{0} camera'), many: KZ._('{0} cameras') },
      { count: audioDevices, one: KZ._('audio device'), many: KZ._('audio device') },
      {
        count: items.length - cameras - audioDevices,
        one: KZ._('{0} unsupported item'),
        many: KZ._('{0} unsupported items'),
      },
    ) || KZ._('No items')
  );
};

ViewItem.containsText = ({ view }: ViewItemProps, text: string): boolean => matchesText(describe(view), text);

/**
 * An empty owner name is dropped together with its dash, so the second line is either 'Recorder 2
 * - System View' or just 'System View'.
 */
const describe = (view: KZWEB2.View): [string, string, string] => [
  view.name,
  [nameOwner(view, ViewStore.getTree()), KZ._('System View')].filter(Boolean).join(' - '),
  ViewItem.summaryText(view),
];
