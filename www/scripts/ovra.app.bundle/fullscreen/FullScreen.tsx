import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import UiStateActions from '../actions/UiStateActions';
import { Transition } from '../common/components/Transition';
import { GlassPane } from '../common/gestures/GlassPane';
import { UxConstants } from '../libs/UxConstants';
import { useTimeout } from '../libs/useTimeout';
import { isLayerOpen } from '../modals/openLayers';
import { useLayer } from '../modals/useLayer';
import styles from './FullScreen.module.css';
import { FullScreenLayer } from './FullScreenLayer';

type FullScreenProps = { display?: boolean };

/** Keeps fingers and keys from the page, and answers them with the way out of full screen. */
export const FullScreen = ({ display = false }: FullScreenProps) => display && <Cover />;

const exit = () => UiStateActions.setFullScreen(false);

function Cover() {
  const cover = useRef<HTMLDivElement>(null);
  const showButton = useRef<HTMLButtonElement>(null);
  const exitButton = useRef<HTMLButtonElement>(null);
  /** The latest call for the exit layer, while that is shown. Each call gets the whole time. */
  const [call, setCall] = useState<object | undefined>({});
  const showLayer = () => flushSync(() => setCall({})); // at once, so that Tab finds the button
  useTimeout(call, UxConstants.timeout.medium, () => {
    if (document.activeElement === exitButton.current) showButton.current?.focus();
    setCall(undefined);
  });
  useLayer(cover, { level: 'fullScreen', onRequestClose: exit, findFirst: () => showButton.current });

  const onKey = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Tab' || event.defaultPrevented || isLayerOpen()) return;
    event.preventDefault();
    showLayer();
    exitButton.current?.focus();
  });
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKey(event);
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, []);

  useLayoutEffect(() => {
    document.body.toggleAttribute('data-full-screen', true);
    return () => document.body.removeAttribute('data-full-screen');
  }, []);

  return (
    <div ref={cover}>
      <GlassPane onTap={showLayer} onPress={showLayer} />
      {/* What the pane is to a finger, for keys and screen readers. */}
      <button
        ref={showButton}
        type="button"
        className={styles.showButton}
        aria-label={KZ._('Show Controls')}
        onClick={showLayer}
      />
      <Transition className={styles.fade} leaveTime={UxConstants.animation.slow}>
        {call && <FullScreenLayer onExit={exit} onTap={showLayer} buttonRef={exitButton} />}
      </Transition>
    </div>
  );
}
