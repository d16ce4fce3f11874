import { useEffect } from 'react';
import mark from '../../../../images/mark.svg';
import ApplicationActions from '../../actions/ApplicationActions';
import StartupActions from '../../actions/StartupActions';
import { TextButton } from '../../common/buttons/TextButton';
import { Page } from '../../common/components/page/Page';
import { OemContent } from '../../libs/OemContent';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import StartupStore from '../../stores/StartupStore';
import { ProgressBar } from './ProgressBar';
import styles from './SplashScreenPage.module.css';

/** Whoever leaves the splash screen ends the way to the first page. All else goes on. */
const dismiss = () => ApplicationActions.changePage(PageTypes.configuration);

/** Shows how far start-up has come, and lets the user leave before it is complete. */
export function SplashScreenPage() {
  const { isStarted, currentProgress, status } = useStores(() => ({
    isStarted: StartupStore.isStarted(),
    currentProgress: (StartupStore.getCurrentStep() / StartupStore.getTotalSteps()) * 100,
    status: StartupStore.getCurrentDescription(),
  }));
  useEffect(() => {
    if (!isStarted) StartupActions.beginStartup.defer();
  }, [isStarted]);

  return (
    <Page pageName="splashscreen-page" disableSwipe>
      <div className={styles.splash}>
        <img className={styles.mark} src={mark} alt={OemContent.productName} draggable={false} />
        <ProgressBar label={KZ._('Starting')} currentProgress={currentProgress} />
        <p className={styles.status}>{status}</p>
        <TextButton onTap={dismiss}>{KZ._('Dismiss')}</TextButton>
      </div>
    </Page>
  );
}
