import type { Ref } from 'react';
import { TextButton } from '../common/buttons/TextButton';
import { GlassPane } from '../common/gestures/GlassPane';
import styles from './FullScreenLayer.module.css';

type FullScreenLayerProps = {
  onExit: () => void;
  /** A tap beside the button. */
  onTap: () => void;
  buttonRef?: Ref<HTMLButtonElement>;
};

/** Dims the screen and offers the way out of full screen. */
export const FullScreenLayer = ({ onExit, onTap, buttonRef }: FullScreenLayerProps) => (
  <>
    <GlassPane smoked onTap={onTap} onPress={onTap} />
    <div className={styles.plate}>
      <TextButton ref={buttonRef} className={styles.button} onTap={onExit}>
        {KZ._('Exit Fullscreen')}
      </TextButton>
    </div>
  </>
);
