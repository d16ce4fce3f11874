import { classNames } from '../../../libs/classNames';
import styles from './Slider.module.css';
import { SliderHandle } from './SliderHandle';
import { SliderRail } from './SliderRail';
import { SliderTrack } from './SliderTrack';
import { useSliderKit } from './useSliderKit';

type SliderProps = {
  min: number;
  max: number;
  step: number;
  /** Where the handle stands. */
  defaultValue: number;
  /** Called with every value that the handle passes. */
  onUpdate?: (value: number) => void;
  /** Called with the value at which a movement ends. */
  onChange?: (value: number) => void;
  /** Shows the value above the handle while it moves. */
  showTooltip?: boolean;
  /** The name that a screen reader says. */
  label?: string;
  /** The value in words, for a screen reader: "50%". */
  valueText?: string;
  className?: string;
};

/** Picks a number from a range with one handle. The smallest stands at the left, in every language. */
export function Slider({
  min,
  max,
  step,
  defaultValue,
  onUpdate,
  onChange,
  showTooltip = false,
  label,
  valueText,
  className,
}: SliderProps) {
  const kit = useSliderKit({ min, max, step, value: defaultValue, onUpdate, onChange });
  return (
    <div
      className={classNames(styles.slider, className)}
      role="slider"
      tabIndex={0}
      aria-label={label}
      aria-valuemin={min}
      aria-valuemax={max}
      aria-valuenow={kit.handle.value}
      aria-valuetext={valueText}
      onKeyDown={kit.onKeyDown}
    >
      <div className={styles.body}>
        <SliderRail getRailProps={kit.getRailProps} />
        <SliderTrack getTrackProps={kit.getTrackProps} {...kit.track} />
        <SliderHandle
          getHandleProps={kit.getHandleProps}
          handle={kit.handle}
          showTooltip={showTooltip && kit.isMoving}
        />
      </div>
    </div>
  );
}
