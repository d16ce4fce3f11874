/*
 * Draws the header of the editor. A view that was saved before gets the title "Edit View" and a
 * button to delete it, a new one gets "Add View" and no such button.
 */
import { BackButton } from '../../header/BackButton';
import { Toolbar } from '../../header/Toolbar';
import { useStores } from '../../libs/useStores';
import EditViewPageStore from '../../stores/EditViewPageStore';
import { DeleteViewButton } from './DeleteViewButton';
import { SaveViewButton } from './SaveViewButton';
import { useSaveView } from './useSaveView';

export function EditViewToolbar() {
  /** The name that the view has had so far; a new one has none. */
  const savedName = useStores(() => EditViewPageStore.getEditViewTarget()?.name);
  // Saving does nothing without a name, so its button is off while the field is empty.
  const isNameless = useStores(() => EditViewPageStore.getEditViewName() === '');
  const save = useSaveView();
  return (
    <Toolbar
      title={savedName ? KZ._('Edit View') : KZ._('Add View')}
      left={[<BackButton key="back" />]}
      right={[
        savedName && <DeleteViewButton key="delete" editViewTargetName={savedName} />,
        <SaveViewButton key="save" disabled={isNameless} onTap={save} />,
      ]}
    />
  );
}
