import { FormTypes } from '../../../types/FormTypes';
import styles from './ServerAddColumn.module.css';
import { ServerAddFooter } from './ServerAddFooter';
import { ServerAddForm } from './ServerAddForm';

/** The content of both pages that add a web service. */
export const ServerAddColumn = () => (
  <div className={styles.column}>
    <ServerAddForm id={FormTypes.serverStartPageAdd} />
    <ServerAddFooter />
  </div>
);
