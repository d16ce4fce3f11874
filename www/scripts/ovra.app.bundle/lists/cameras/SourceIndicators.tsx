import { Icons } from '../../common/icons/Icons';
import type { Camera } from '../../types/Camera';
import { type CameraSourceType, CameraSourceTypes } from '../../types/CameraSourceTypes';
import { Sign } from './Sign';
import styles from './SourceIndicators.module.css';

/** Shows one place that video comes from. */
export function SourceIndicator({ type }: { type: CameraSourceType }) {
  switch (type) {
    case CameraSourceTypes.nvr:
      return <Sign icon={Icons.storage} meaning={KZ._('Server')} className={styles.indicator} />;
    case CameraSourceTypes.cloudArchive:
      return <Sign icon={Icons.cloud} meaning={KZ._('Cloud')} className={styles.indicator} />;
    default:
      return null;
  }
}

type SourceIndicatorsProps = { camera: Camera; display?: boolean };

/** Shows where the video of a camera can come from: its recorder, a cloud archive, or both. */
export function SourceIndicators({ camera, display = false }: SourceIndicatorsProps) {
  if (!display) return null;
  const types = new Set([camera, ...camera.children].map(({ sourceType }) => sourceType));
  return [...types].map((type) => <SourceIndicator key={type} type={type} />);
}
