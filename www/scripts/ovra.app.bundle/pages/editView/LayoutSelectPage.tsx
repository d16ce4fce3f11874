import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import { Page } from '../../common/components/page/Page';
import { BackButton } from '../../header/BackButton';
import { Toolbar } from '../../header/Toolbar';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import { catalogueLayoutFor } from '../../libs/video/LayoutUtils';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { LayoutsList } from '../../lists/layouts/LayoutsList';
import PanelStore from '../../stores/PanelStore';

const id = PanelGroupTypes.editView;

/** Lets the user choose how the panels of the edited view are arranged. */
export function LayoutSelectPage() {
  const selectedLayouts = useStores(() => [PanelStore.getLayout(id)]);
  return (
    <Page pageName="editView-layoutSelect-page" header={<LayoutSelectToolbar />}>
      <LayoutsList
        id="layouts-page-list"
        hasScrollView={false}
        selectedItems={selectedLayouts}
        onItemTap={take}
      />
    </Page>
  );
}

const LayoutSelectToolbar = () => (
  <Toolbar title={KZ._('Select Layout')} left={[<BackButton key="back" />]} />
);

function take(listed: KZWEB2.Layout): void {
  // Not the form for an upright page, which would stay when the device is turned.
  PanelActions.setLayout({ id, layout: catalogueLayoutFor(listed) });
  ApplicationActions.changePage(PageTypes.editView);
}
