import { markAbove } from '../../libs/markAbove';
import styles from './List.module.css';

/** The reference of what stands in place of rows that have yet to come. */
export const hideCount = markAbove('data-count-unknown', (place) => place.closest(`.${styles.list}`));
