import styles from './SliderHandle.module.css';
import type { SliderBindings, SliderPoint } from './useSliderKit';

type SliderHandleProps = {
  getHandleProps: (id: string) => SliderBindings;
  handle: SliderPoint;
  /** Shows the value above the handle. */
  showTooltip?: boolean;
};

/** The knob that a finger takes. */
export const SliderHandle = ({ getHandleProps, handle, showTooltip = false }: SliderHandleProps) => (
  <div {...getHandleProps(handle.id)} className={styles.handle} style={{ left: `${handle.percent}%` }}>
    {showTooltip && <span className={styles.tooltip}>{handle.value}</span>}
  </div>
);
