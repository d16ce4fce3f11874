/*
 * Draws the strip of the tour bar and hands taps back to the owner, keeping no state of its own.
 * The growth of the band is a CSS animation whose length comes from `duration`, so no drawing is
 * needed while time passes. Taking the band out and putting it in again starts the growth anew,
 * which is how a new round begins.
 */
import { useEffect } from 'react';
import { IconButton } from '../common/buttons/IconButton';
import { Icon } from '../common/icons/Icon';
import { Icons } from '../common/icons/Icons';
import textStyles from '../common/texts.module.css';
import { classNames } from '../libs/classNames';
import { enterPart } from '../modals/focus';
import styles from './ProgressBar.module.css';

type ProgressBarTransitionProps = {
  /** The seconds in which the band grows from nothing to the whole width. */
  duration: number;
  /**
   * Adds the buttons for Previous and Next around the name; Close and the name are there either
   * way.
   */
  expand: boolean;
  /** Whether the band grows. If not, there is none. */
  inTransition: boolean;
  text: string;
  onCloseTap?: () => void;
  onNextTap?: () => void;
  onPreviousTap?: () => void;
  onTap?: () => void;
};

/** The strip with its band, its name and its buttons. */
export function ProgressBarTransition({
  duration,
  expand,
  inTransition,
  text,
  onCloseTap,
  onNextTap,
  onPreviousTap,
  onTap,
}: ProgressBarTransitionProps) {
  // Runs once per mounting. `ProgressBar` draws nothing while there is no bar, so a bar that comes
  // back is mounted anew and this runs again.
  useEffect(enterPart, []);
  return (
    <div className={styles.bar} data-expanded={expand || undefined}>
      {inTransition && <div className={styles.band} style={{ animationDuration: `${duration}s` }} />}
      {expand && <ProgressBarButton icon={Icons.arrowLeft} label={KZ._('Previous')} onTap={onPreviousTap} />}
      <ProgressBarButton icon={Icons.clear} label={KZ._('Close')} onTap={onCloseTap} />
      <button
        type="button"
        className={classNames(textStyles.oneLine, styles.name)}
        aria-expanded={expand}
        data-no-hover
        onClick={onTap}
      >
        {text}
      </button>
      {expand && <ProgressBarButton icon={Icons.arrowRight} label={KZ._('Next')} onTap={onNextTap} />}
    </div>
  );
}

type ProgressBarButtonProps = { icon: string; label: string; onTap?: () => void };

/**
 * Calls the handler without arguments, and a tap without a handler does nothing.
 */
const ProgressBarButton = ({ icon, label, onTap }: ProgressBarButtonProps) => (
  <IconButton disableAction label={label} onTap={() => onTap?.()} className={styles.button}>
    <Icon icon={icon} className={styles.icon} />
  </IconButton>
);
