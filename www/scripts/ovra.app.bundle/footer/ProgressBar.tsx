import { useState } from 'react';
import TourActions from '../actions/TourActions';
import { ProgressBarTransition } from './ProgressBarTransition';

type ProgressBarProps = {
  display?: boolean;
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
  /** Called with whether time is to go on: a bar that has been made large stands still. */
  onTap?: (isRunning: boolean) => void;
};

/** Shows what comes round by itself, such as the views of a tour. A tap makes it large, with ways forward and back. */
export function ProgressBar({
  display = true,
  max = 0,
  playState = false,
  progress = 0,
  text = '',
  onTap,
  ...buttons
}: ProgressBarProps) {
  const [isExpanded, setExpanded] = useState(false);
  if (!display || max < 1) return null;

  const toggle = () => {
    setExpanded(!isExpanded);
    TourActions.toggleExpand(!isExpanded);
    onTap?.(isExpanded);
  };
  return (
    <ProgressBarTransition
      {...buttons}
      duration={max}
      expand={isExpanded}
      inTransition={playState && progress > 0}
      text={text}
      onTap={toggle}
    />
  );
}
