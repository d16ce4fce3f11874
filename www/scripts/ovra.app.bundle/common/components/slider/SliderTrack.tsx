/*
 * Draws a bar from one point's percentage to another's, and gives it the kit's bindings, so that a
 * finger landing there is followed too.
 */
import styles from './SliderTrack.module.css';
import type { SliderBindings, SliderPoint } from './useSliderKit';

type SliderTrackProps = {
  getTrackProps: () => SliderBindings;
  source: SliderPoint;
  target: SliderPoint;
};

/** The filled part of the rail. */
export const SliderTrack = ({ getTrackProps, source, target }: SliderTrackProps) => (
  <div
    {...getTrackProps()}
    className={styles.track}
    style={{ left: `${source.percent}%`, width: `${target.percent - source.percent}%` }}
  />
);
