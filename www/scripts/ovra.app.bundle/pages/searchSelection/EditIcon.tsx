import { Icon } from '../../common/icons/Icon';
import { Icons } from '../../common/icons/Icons';
import styles from './EditIcon.module.css';

/** At the end of a row: says that a tap changes what the row shows. */
export const EditIcon = () => <Icon icon={Icons.edit} className={styles.edit} />;
