/*
 * Draws a short text behind a sign chosen by its tone: a spinner for busy, otherwise an icon from
 * one table.
 */
import { BusySpinner } from '../../common/icons/BusySpinner';
import { Icon } from '../../common/icons/Icon';
import { Icons } from '../../common/icons/Icons';
import styles from './StateLine.module.css';

/**
 * The tones are derived from these keys, so a new entry is a new tone, and only busy has no icon.
 */
const icons = { good: Icons.checkmark, attention: Icons.lock, error: Icons.error, off: Icons.videoOff };

export type Tone = 'busy' | keyof typeof icons;

type StateLineProps = { tone: Tone; text: string };

/** A state in words, with the sign that stands for it. */
export const StateLine = ({ tone, text }: StateLineProps) => (
  <div className={styles.line} data-tone={tone}>
    {tone === 'busy' ? (
      <BusySpinner className={styles.spinner} />
    ) : (
      <Icon className={styles.icon} icon={icons[tone]} />
    )}
    {text}
  </div>
);
