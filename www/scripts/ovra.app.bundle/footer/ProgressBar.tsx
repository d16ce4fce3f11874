import { ProgressBarTransition } from './ProgressBarTransition';

type ProgressBarProps = {
  display?: boolean;
  /** Whether the bar is large, with ways forward and back. */
  isExpanded?: boolean;
  /** The seconds that one round takes. Below 1 there is no bar. */
  max?: number;
  /** Whether time goes on. */
  playState?: boolean;
  /** The seconds that have been counted in this round. */
  progress?: number;
  text?: string;
  onCloseTap?: () => void;
  onNextTap?: () => void;
  onPreviousTap?: () => void;
  /** Called for a tap on the text. */
  onTap?: () => void;
};

/** Shows what comes round by itself, such as the views of a tour. */
export function ProgressBar({
  display = true,
  isExpanded = false,
  max = 0,
  playState = false,
  progress = 0,
  text = '',
  ...taps
}: ProgressBarProps) {
  if (!display || max < 1) return null;
  return (
    <ProgressBarTransition
      {...taps}
      duration={max}
      expand={isExpanded}
      inTransition={playState && progress > 0}
      text={text}
    />
  );
}
