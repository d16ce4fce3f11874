import { Icon } from '../icons/Icon';
import { Icons } from '../icons/Icons';
import styles from './ThumbnailPlaceholder.module.css';

type ThumbnailPlaceholderProps = { display?: boolean; hasVideo?: boolean };

/** Stands where there is no picture, and tells whether there could be one. Fills its place. */
export const ThumbnailPlaceholder = ({ display = false, hasVideo = false }: ThumbnailPlaceholderProps) =>
  display && <Icon icon={hasVideo ? Icons.video : Icons.videoError} className={styles.placeholder} />;
