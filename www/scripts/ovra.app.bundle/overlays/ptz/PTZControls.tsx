import { PTZControlDirections } from '../../types/PtzTypes';
import { PTZControl, type PTZControlProps } from './PTZControl';
import styles from './PTZControls.module.css';

const { none, ...directions } = PTZControlDirections;

type PTZControlsProps = Pick<PTZControlProps, 'onPress' | 'onPressUp'> & {
  /** In percent. */
  opacity?: number;
};

/** The pad: two rows of directions, and between them one that also zooms. */
export const PTZControls = ({ opacity = 100, ...handlers }: PTZControlsProps) => (
  <div className={styles.pad} style={{ opacity: opacity / 100 }}>
    {Object.values(directions).map((direction) => (
      <PTZControl key={direction} direction={direction} {...handlers} />
    ))}
  </div>
);
