import { clamp } from 'es-toolkit';
import styles from './ProgressBar.module.css';

type ProgressBarProps = {
  /** What a screen reader calls it, translated. */
  label: string;
  currentProgress: number;
  min?: number;
  max?: number;
};

/** A thin line that fills from the left. */
export function ProgressBar({ label, currentProgress, min = 0, max = 100 }: ProgressBarProps) {
  const fraction = currentProgress > min ? clamp((currentProgress - min) / (max - min), 0, 1) : 0;
  return (
    <div
      className={styles.track}
      role="progressbar"
      aria-label={label}
      aria-valuenow={Math.round(fraction * 100)}
    >
      <div className={styles.filled} style={{ transform: `scaleX(${fraction})` }} />
    </div>
  );
}
