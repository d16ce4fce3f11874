import { useHold } from '../../common/gestures/useHold';
import { classNames } from '../../libs/classNames';
import { type PTZControlDirection, PTZControlDirections } from '../../types/PtzTypes';
import styles from './PTZControl.module.css';

const { zoomIn, zoomOut } = PTZControlDirections;

type CellDirection = Exclude<PTZControlDirection, 'none'>;

/** What each cell is called, and the shape on it, drawn on a square of 48 units. */
const CELLS: Readonly<Record<CellDirection, { name: string; path: string }>> = {
  ul: { name: KZ.N_('Up left'), path: 'M14 18H33L14 30z' },
  u: { name: KZ.N_('Up'), path: 'M24 18L35 29H13z' },
  ur: { name: KZ.N_('Up right'), path: 'M34 18H15L34 30z' },
  l: { name: KZ.N_('Left'), path: 'M15 24L30 17V31z' },
  i: { name: KZ.N_('Zoom in'), path: 'M14 24h20M24 14v20' },
  o: { name: KZ.N_('Zoom out'), path: 'M14 24h20' },
  r: { name: KZ.N_('Right'), path: 'M33 24L18 17V31z' },
  dl: { name: KZ.N_('Down left'), path: 'M14 30H33L14 18z' },
  d: { name: KZ.N_('Down'), path: 'M24 30L35 19H13z' },
  dr: { name: KZ.N_('Down right'), path: 'M34 30H15L34 18z' },
};

export type PTZControlProps = {
  direction: CellDirection;
  onPress?: (direction: PTZControlDirection) => void;
  onPressUp?: (direction: PTZControlDirection) => void;
};

/** One direction of the pad. It acts while it is held. */
export function PTZControl({ direction, onPress, onPressUp }: PTZControlProps) {
  const { holdProps } = useHold({
    onPress: () => onPress?.(direction),
    onPressUp: () => onPressUp?.(direction),
  });
  const { name, path } = CELLS[direction];
  const isZoom = direction === zoomIn || direction === zoomOut;
  return (
    <button
      type="button"
      {...holdProps}
      className={classNames(styles.cell, isZoom && styles.zoom)}
      aria-label={KZ._(name)}
    >
      <svg viewBox={isZoom ? '0 0 48 48' : '8 8 32 32'} aria-hidden="true">
        {isZoom && <circle cx="24" cy="24" r="19" />}
        <path d={path} className={isZoom ? styles.sign : undefined} />
      </svg>
    </button>
  );
}
