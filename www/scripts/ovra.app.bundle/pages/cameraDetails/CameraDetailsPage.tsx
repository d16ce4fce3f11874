import { Page } from '../../common/components/page/Page';
import { BackButton } from '../../header/BackButton';
import { Toolbar } from '../../header/Toolbar';

/** A camera live, with what is known of it and what can be set. */
export const CameraDetailsPage = () => (
  <Page
    pageName="camera-details"
    header={<Toolbar left={[<BackButton key="back" />]} title={KZ._('Camera Details')} />}
  >
    {null}
  </Page>
);
