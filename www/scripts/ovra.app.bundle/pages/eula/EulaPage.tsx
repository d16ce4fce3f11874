import ApplicationActions from '../../actions/ApplicationActions';
import { TextButton } from '../../common/buttons/TextButton';
import { Page } from '../../common/components/page/Page';
import { Toolbar } from '../../header/Toolbar';
import { OemContent } from '../../libs/OemContent';

/** The agreement that comes before everything else, where the brand has one. */
export const EulaPage = () => (
  <Page pageName="eula" header={<Toolbar title={KZ._('End-User Agreement')} />} disableSwipe>
    {OemContent.eula}
    <TextButton onTap={() => ApplicationActions.setAcceptedEula(true)}>
      {KZ._('Accept and Continue')}
    </TextButton>
  </Page>
);
