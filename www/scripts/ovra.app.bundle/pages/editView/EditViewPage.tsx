import ApplicationActions from '../../actions/ApplicationActions';
import EditViewPageActions from '../../actions/EditViewPageActions';
import PanelActions from '../../actions/PanelActions';
import { PreviewPage } from '../../common/components/page/PreviewPage';
import { getVideoDimensions } from '../../common/components/page/previewBounds';
import { TextInput } from '../../common/inputs/TextInput';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { PanelGroup } from '../../panels/PanelGroup';
import EditViewPageStore from '../../stores/EditViewPageStore';
import PanelStore from '../../stores/PanelStore';
import { EditViewActions } from './EditViewActions';
import styles from './EditViewPage.module.css';
import { EditViewToolbar } from './EditViewToolbar';

const { editView } = PanelGroupTypes;

/** That of most pictures, so that a grid of them fills the preview. */
const PREVIEW_SHAPE = { width: 16, height: 9 };

/** Lets the user compose a view that is kept on this device. The pages for its layout, sound and cameras lead back here. */
export function EditViewPage() {
  const name = useStores(EditViewPageStore.getEditViewName);

  return (
    <PreviewPage
      pageName="editView-page"
      header={<EditViewToolbar />}
      isPreviewShared
      preview={(bounds) => (
        <div style={getVideoDimensions(bounds, PREVIEW_SHAPE)}>
          <EditViewPanelGroup />
        </div>
      )}
    >
      <TextInput
        className={styles.name}
        label={KZ.N_('Name')}
        autoComplete
        value={name}
        onInput={(text) => EditViewPageActions.setEditViewName(text)}
      />
      <EditViewActions />
    </PreviewPage>
  );
}

/** The cameras as they have been composed so far. They keep their places when the device is turned. */
function EditViewPanelGroup() {
  const layout = useStores(() => PanelStore.getLayout(editView));
  const panels = useStores(() => PanelStore.getCamerasObject(editView));
  return (
    <PanelGroup
      id={editView}
      layout={layout}
      panels={panels}
      enableDragDrop
      enablePinchToZoom={false}
      onPanelTap={chooseCamera}
    />
  );
}

function chooseCamera(id: string, slot: number): void {
  PanelActions.setSelectedPanelSlot({ id, slot });
  ApplicationActions.changePage(PageTypes.editViewCameraSelect);
}
