/*
 * Draws the rows from which the edited view is changed. They read the one panel group of the
 * editor from the panel store and change it through actions, so the rows and the preview agree
 * without passing anything to each other. Choosing a layout, a sound or a camera happens on pages
 * of their own, which the buttons open. Only removing and resetting take effect right here.
 */
import ApplicationActions from '../../actions/ApplicationActions';
import EditViewPageActions from '../../actions/EditViewPageActions';
import PanelActions from '../../actions/PanelActions';
import { TextButton } from '../../common/buttons/TextButton';
import { Icons } from '../../common/icons/Icons';
import { ListIconPrimary } from '../../common/list/ListIcon';
import { ListItem } from '../../common/list/ListItem';
import { ParentListItem } from '../../common/list/ParentListItem';
import { LayoutThumbnail } from '../../common/thumbnail/LayoutThumbnail';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import EditViewPageStore from '../../stores/EditViewPageStore';
import PanelStore from '../../stores/PanelStore';
import styles from './EditViewItems.module.css';

const id = PanelGroupTypes.editView;

/** What a row says of something that the user hasn't chosen. */
const NOTHING = '-';

export function EditViewLayoutItem() {
  const layout = useStores(() => PanelStore.getLayout(id));
  // The slots that are filled, for the thumbnail to mark: with cameras in the first and third of
  // four panels this gives [0, 2].
  const slots = useStores(() =>
    layout.slots.flatMap((_, slot) => (PanelStore.isSlotTaken(id, slot) ? [slot] : [])),
  );
  return (
    <ListItem
      left={<LayoutThumbnail layout={layout} selectedSlots={slots} className={styles.thumbnail} />}
      lines={[layout.name]}
      right={
        <RowTextButton
          text={KZ._('Edit')}
          description={KZ._('Select Layout')}
          onTap={() => ApplicationActions.changePage(PageTypes.editViewLayoutSelect)}
        />
      }
    />
  );
}

export function EditViewAudioItem() {
  const name = useStores(() => PanelStore.getAudioInput(id)?.name);
  // An awaited input belongs to the view though its recorder doesn't offer it now, as when that is
  // switched off. It can still be removed, while an input that was never chosen shows a dash and
  // has no such button.
  const isAwaited = useStores(() => PanelStore.isAudioInputAwaited(id));
  return (
    <ListItem
      left={<ListIconPrimary icon={Icons.speakerOn} />}
      lines={[isAwaited ? KZ._('Not available') : (name ?? NOTHING)]}
      right={
        <>
          {isAwaited && (
            <RowTextButton
              text={KZ._('Remove')}
              description={KZ._('Remove Audio Input')}
              onTap={() => PanelActions.removeAudioInput(id)}
            />
          )}
          <RowTextButton
            text={KZ._('Edit')}
            description={KZ._('Select Audio Device')}
            onTap={() => ApplicationActions.changePage(PageTypes.editViewAudioSelect)}
          />
        </>
      }
    />
  );
}

type EditViewCamerasItemProps = { id: string; listId: string };

/** The panels lie below it. */
export const EditViewCamerasItem = (props: EditViewCamerasItemProps) => (
  <ParentListItem {...props} left={<ListIconPrimary icon={Icons.video} />} lines={[KZ._('Camera List')]} />
);

/** A panel, and the camera in it. */
export function EditViewCameraItem({ slot }: { slot: number }) {
  const name = useStores(() => PanelStore.getCameraForSlot(id, slot)?.camera.name);
  const isAwaited = useStores(() => PanelStore.isCameraAwaited(id, slot));
  const add = () => {
    // The slot is set before the page changes, so that it is known by the time the cameras are
    // offered.
    PanelActions.setSelectedPanelSlot({ id, slot });
    ApplicationActions.changePage(PageTypes.editViewCameraSelect);
  };
  const remove = () => PanelActions.deleteCamera({ id, slot });
  // An awaited camera may have no name yet, but its panel is taken: it must offer "Remove", not
  // "Add".
  const isEmpty = name === undefined && !isAwaited;
  const content = isAwaited ? KZ._('Not available') : name;
  // Slots count from 0 and people from 1: slot 0 with Reception gives "1: Reception". An empty
  // slot 2 gives "3: Empty panel", though its row shows just a dash.
  const description = `${slot + 1}: ${content ?? KZ._('Empty panel')}`;
  return (
    <ListItem
      left={slot + 1}
      lines={[content ?? NOTHING]}
      right={
        isEmpty ? (
          <RowTextButton text={KZ._('Add')} description={description} onTap={add} />
        ) : (
          <RowTextButton text={KZ._('Remove')} description={description} onTap={remove} />
        )
      }
    />
  );
}

/** Gives the view back what it had when the editing began. */
export function EditViewResetItem() {
  const reset = () => {
    // Read when tapped, not when drawn. Without a view to go back to, the tap does nothing.
    const view = EditViewPageStore.getEditViewTarget();
    if (!view) return;
    // The name is kept apart from the panels, so both have to be set back. With the second call
    // alone, a name typed meanwhile would stay.
    EditViewPageActions.setEditViewName(view.name);
    PanelActions.editClientView(view);
  };
  return <ListItem lines={[KZ._('Reset')]} onTap={reset} />;
}

type RowTextButtonProps = { text: string; description: string; onTap: () => void };

/** Several rows have the same button: the description tells people with a screen reader what this one is for. */
const RowTextButton = ({ text, description, onTap }: RowTextButtonProps) => (
  <TextButton aria-description={description} onTap={onTap}>
    {text}
  </TextButton>
);
