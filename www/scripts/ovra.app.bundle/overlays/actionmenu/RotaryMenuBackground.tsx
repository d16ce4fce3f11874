import styles from './RotaryMenu.module.css';
import { MENU_ICON_SIDE } from './rotaryGeometry';

type RotaryMenuBackgroundProps = {
  /** Pixels. */
  radius: number;
  /** The angle of the marked part, in radians. */
  itemAngle: number;
  /** The middle of the marked part. Without it, nothing is marked. */
  selectedAngle?: number;
};

/** The ring, and on it the place of the selected item. */
export function RotaryMenuBackground({ radius, itemAngle, selectedAngle }: RotaryMenuBackgroundProps) {
  const drawArc = (from: number, to: number) => (
    <path d={describeArc(radius, from, to)} strokeWidth={MENU_ICON_SIDE} />
  );
  return (
    <svg className={styles.background} width={radius} height={radius} aria-hidden="true">
      {drawArc(0, Math.PI / 2)}
      {selectedAngle !== undefined && drawArc(selectedAngle - itemAngle / 2, selectedAngle + itemAngle / 2)}
    </svg>
  );
}

/** The middle line of a part of the ring, whose corner is the lower right one of the drawing. */
function describeArc(radius: number, from: number, to: number): string {
  const middle = radius - MENU_ICON_SIDE / 2;
  const pointAt = (angle: number) => [radius - Math.sin(angle) * middle, radius - Math.cos(angle) * middle];
  return `M ${pointAt(from)} A ${[middle, middle]} 0 0 0 ${pointAt(to)}`;
}
