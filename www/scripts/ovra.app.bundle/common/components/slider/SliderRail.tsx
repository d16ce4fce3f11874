import styles from './SliderRail.module.css';
import type { SliderBindings } from './useSliderKit';

type SliderRailProps = { getRailProps: () => SliderBindings };

/** The bar along the whole range. */
export const SliderRail = ({ getRailProps }: SliderRailProps) => (
  <div {...getRailProps()} className={styles.rail} />
);
