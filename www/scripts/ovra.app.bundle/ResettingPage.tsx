import { MessageDialog } from './common/components/MessageDialog';
import styles from './ResettingPage.module.css';

/** Stands in the place of the application while all data is being reset, and tells what has failed. */
export const ResettingPage = () => (
  <main className={styles.page}>
    <h1 ref={(title) => title?.focus()} tabIndex={-1} className={styles.title}>
      {KZ._('Resetting…')}
    </h1>
    <MessageDialog />
  </main>
);
