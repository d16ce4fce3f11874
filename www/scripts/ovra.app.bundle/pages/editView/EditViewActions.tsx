/*
 * Builds the list of the editor: the layout, the sound, the cameras with one child row for each
 * panel, and the reset. The layout in the panel store sets the number of child rows, so choosing
 * another layout adds or removes some. A row holds little more than its key and how to draw it,
 * and the items look up their own state.
 */
import { range } from 'es-toolkit';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import PanelStore from '../../stores/PanelStore';
import {
  EditViewAudioItem,
  EditViewCameraItem,
  EditViewCamerasItem,
  EditViewLayoutItem,
  EditViewResetItem,
} from './EditViewItems';

const LIST_ID = 'edit-view-actions';

type SlotRow = ListEntry<{ slot: number }>;

/** What makes up the edited view, and can be changed. */
export function EditViewActions() {
  const count = useStores(() => PanelStore.getLayout(PanelGroupTypes.editView).length);
  // A layout of four panels gives slots 0 to 3, with the keys camera-item-0 to camera-item-3.
  const slotRows = range(count).map(
    (slot): SlotRow => ({ key: `camera-item-${slot}`, content: drawSlot, slot }),
  );
  const rows: ListEntry[] = [
    { key: 'layout-item', content: () => <EditViewLayoutItem /> },
    { key: 'audio-item', content: () => <EditViewAudioItem /> },
    { key: 'cameras-item', content: drawCameras, children: slotRows },
    { key: 'reset-button', content: () => <EditViewResetItem /> },
  ];
  return <List id={LIST_ID} items={rows} />;
}

const drawSlot: SlotRow['content'] = ({ slot }) => <EditViewCameraItem slot={slot} />;
const drawCameras: ListEntry['content'] = ({ key }, listId) => (
  <EditViewCamerasItem id={key} listId={listId} />
);
