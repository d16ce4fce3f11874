import styles from './PickerIcon.module.css';

/** Drawn as the glyphs of the icon font are, which has none of them. */
const SHAPES = {
  calendar: 'M3 5h18v16H3zM3 10.5h18M8 2v5M16 2v5',
  backspace: 'M8 5h13.5v14H8L2.5 12zM11.5 9l6 6M17.5 9l-6 6',
  doubleLeft: 'M12 5l-7 7 7 7M19 5l-7 7 7 7',
  doubleRight: 'M5 5l7 7-7 7M12 5l7 7-7 7',
};

type PickerIconProps = { shape: keyof typeof SHAPES };

export const PickerIcon = ({ shape }: PickerIconProps) => (
  <svg className={styles.icon} viewBox="0 0 24 24" aria-hidden="true">
    <path d={SHAPES[shape]} />
  </svg>
);
