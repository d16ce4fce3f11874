import ApplicationActions from '../../actions/ApplicationActions';
import { TextButton } from '../../common/buttons/TextButton';
import { Page } from '../../common/components/page/Page';
import { OemContent } from '../../libs/OemContent';
import styles from './EulaPage.module.css';
import { EulaToolbar } from './EulaToolbar';

/** The agreement that comes before everything else, where the brand has one. */
export const EulaPage = () => (
  <Page pageName="eula" header={<EulaToolbar />} footer={<AcceptBar />} disableSwipe>
    <p className={styles.agreement}>{OemContent.eula}</p>
  </Page>
);

/** Stays in sight while the text scrolls. */
const AcceptBar = () => (
  <div className={styles.bar}>
    <TextButton onTap={() => ApplicationActions.setAcceptedEula(true)}>
      {KZ._('Accept and Continue')}
    </TextButton>
  </div>
);
