import type { Metadata } from '../libs/search/Metadata';

export type ScrollableTimeLineProps = {
  metadata: Metadata;
  /** Whether no other date can be chosen. */
  disabled: boolean;
  /** Called when the user takes over. */
  clearTimer?: () => void;
};

/** The strip on which the user sees when something was recorded, and drags to it. */
export function ScrollableTimeLine(_props: ScrollableTimeLineProps) {
  return null;
}
