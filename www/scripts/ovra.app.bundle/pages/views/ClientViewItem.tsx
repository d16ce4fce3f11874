/*
 * Shows a view stored on this device as a row: a tap puts it on the live page, the button opens it
 * in the editor. The row draws a converted view, but its texts and both actions use the client
 * view itself. `describe` feeds the row and the text test alike, so both have the same words.
 */
import * as KZWEB2 from '../../../api-v2';
import { Icons } from '../../common/icons/Icons';
import { describeCounts } from '../../common/list/describeCounts';
import { matchesText } from '../../common/list/listState';
import { RowButton } from '../../common/list/RowButton';
import { useStores } from '../../libs/useStores';
import { clientViewToView } from '../../stores/aggregators/clientViewToView';
import type { ClientView } from '../../types/ClientView';
import { openViewEditor } from '../../utils/openViewEditor';
import { showClientViewOnLive } from '../../utils/showOnLive';
import { ViewListItem } from './ViewListItem';

type ClientViewItemProps = { view: ClientView };

/** A view of this device, which the user can change. */
export const ClientViewItem = ({ view }: ClientViewItemProps) => (
  <ViewListItem
    view={useStores(() => clientViewToView(view))}
    lines={describe(view)}
    buttons={<RowButton icon={Icons.edit} label={KZ._('Edit')} onTap={() => openViewEditor(view)} />}
    onTap={() => showClientViewOnLive(view)}
  />
);

// Whatever is not a camera counts as unsupported, and the microphone is counted apart from the
// items. Four items with three cameras and an audio input give 3 cameras, 1 audio device and 1
// unsupported item.
ClientViewItem.summaryText = ({ items, audio }: ClientView): string => {
  const cameras = items.filter(({ type }) => type === KZWEB2.ViewSlotItemTypes.camera).length;
  return (
    describeCounts(
      { count: cameras, one: KZ._('{0} camera'), many: KZ._('{0} cameras') },
      { count: audio?.input ? 1 : 0, one: KZ._('{0} audio device'), many: KZ._('{0} audio devices') },
      {
        count: items.length - cameras,
        one: KZ._('{0} unsupported item'),
        many: KZ._('{0} unsupported items'),
      },
    ) || KZ._('No items')
  );
};

ClientViewItem.containsText = ({ view }: ClientViewItemProps, text: string): boolean =>
  matchesText(describe(view), text);

/**
 * The summary is part of the texts, so a view is also found by its counts.
 */
const describe = (view: ClientView): [string, string, string] => [
  view.name,
  KZ._('Client View'),
  ClientViewItem.summaryText(view),
];
