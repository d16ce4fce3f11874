import { useLayoutEffect } from 'react';
import ApplicationActions from '../../actions/ApplicationActions';
import EditViewPageActions from '../../actions/EditViewPageActions';
import PanelActions from '../../actions/PanelActions';
import { Page } from '../../common/components/page/Page';
import { TextInput } from '../../common/inputs/TextInput';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { getPageVideoContentSize } from '../../libs/video/VideoUtils';
import { PanelGroup } from '../../panels/PanelGroup';
import { useGroupLayout } from '../../panels/useGroupLayout';
import { getPageDimensions } from '../../stores/container/common';
import { useContainer } from '../../stores/container/useContainer';
import EditViewPageStore from '../../stores/EditViewPageStore';
import PanelStore from '../../stores/PanelStore';
import { EditViewActions } from './EditViewActions';
import styles from './EditViewPage.module.css';
import { EditViewToolbar } from './EditViewToolbar';

const { editView } = PanelGroupTypes;

/** Lets the user compose a view that is kept on this device. The pages for its layout, sound and cameras lead back here. */
export function EditViewPage() {
  const name = useStores([EditViewPageStore], EditViewPageStore.getEditViewName);
  const panels = useStores([PanelStore], () => PanelStore.getCamerasObject(editView));
  const size = getPageVideoContentSize(useContainer(getPageDimensions));
  const layout = useGroupLayout(editView);
  useLayoutEffect(loadView, []); // before anything is seen

  return (
    <Page pageName="editView-page" header={<EditViewToolbar />}>
      <div className={styles.preview}>
        <div style={size}>
          <PanelGroup
            id={editView}
            layout={layout}
            panels={panels}
            enableDragDrop
            enablePinchToZoom={false}
            onPanelTap={chooseCamera}
          />
        </div>
      </div>
      <TextInput
        className={styles.name}
        label={KZ.N_('Name')}
        autoComplete
        value={name}
        onInput={(text) => EditViewPageActions.setEditViewName(text)}
      />
      <EditViewActions />
    </Page>
  );
}

/** Whoever comes back from one of the other pages goes on with what he has composed so far. */
function loadView(): void {
  const view = EditViewPageStore.getEditViewTarget();
  if (!view || EditViewPageStore.getInitValue()) return;
  EditViewPageActions.setInitValue(true);
  PanelActions.editClientView(view);
}

function chooseCamera(id: string, slot: number): void {
  PanelActions.setSelectedPanelSlot({ id, slot });
  ApplicationActions.changePage(PageTypes.editViewCameraSelect);
}
