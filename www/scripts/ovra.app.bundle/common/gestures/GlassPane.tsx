import type { GestureHandler } from './GestureEvent';
import styles from './GlassPane.module.css';
import { HammerTapWrapper } from './HammerTapWrapper';

type GlassPaneProps = {
  display?: boolean;
  /** Darkens what lies beneath. */
  smoked?: boolean;
  onTap?: GestureHandler;
  /** Called for a hold. */
  onPress?: GestureHandler;
};

/** Lies over the whole window and catches every touch. */
export function GlassPane({ display = true, smoked = false, onTap, onPress }: GlassPaneProps) {
  if (!display) return null;
  return (
    <HammerTapWrapper onTap={onTap} onTapHold={onPress}>
      <div className={styles.pane} data-smoked={smoked || undefined} />
    </HammerTapWrapper>
  );
}
