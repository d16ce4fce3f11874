/*
 * Puts the recorded picture of an event on a canvas, with a status in its place until it is ready
 * and one button that changes its meaning. The picture comes from useEventPicture; an effect draws
 * it anew whenever the picture, the box or the zoom changes.
 */
import { watchLoss } from '@brinmoor/renderer/watchLoss';
import { useEffect, useRef, useState } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import { IconButton } from '../../common/buttons/IconButton';
import { Icon } from '../../common/icons/Icon';
import { Icons } from '../../common/icons/Icons';
import styles from './AnalyticRuleEventImage.module.css';
import { AnalyticRuleEventImageError } from './AnalyticRuleEventImageError';
import { type BoundingBox, drawEventPicture } from './drawEventPicture';
import { type EventTimes, useEventPicture } from './useEventPicture';

type AnalyticRuleEventImageProps = {
  source: KZWEB2.Camera;
  times: EventTimes;
  boundingBox?: BoundingBox;
  /** In pixels. The picture keeps its proportions within them. */
  width: number;
  height: number;
  onImageLoaded: () => void;
};

/** What a camera has recorded at the time of an event: first the object that was detected, then the whole picture. */
export function AnalyticRuleEventImage({
  source,
  times,
  boundingBox,
  width,
  height,
  onImageLoaded,
}: AnalyticRuleEventImageProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const [isZoomed, setIsZoomed] = useState(true);
  const { picture, isProcessing, refresh } = useEventPicture(source, times, onImageLoaded);
  const isReady = picture.state === 'ready';

  // The canvas is mounted from the start and merely hidden, so it is there once the picture is
  // ready. The same draw function goes to watchLoss, to repaint a canvas that has lost its
  // content; what watchLoss returns is the effect's cleanup, so an old closure doesn't paint over
  // a newer picture.
  useEffect(() => {
    const { current } = canvas;
    if (!current || picture.state !== 'ready') return;
    const draw = () => drawEventPicture(current, picture.frame, boundingBox, isZoomed);
    draw();
    return watchLoss(current, draw);
  }, [picture, boundingBox, isZoomed]);

  // One button for all, which keeps the focus when it turns from one into the other.
  const findAction = () => {
    // No button while the recorder may still be busy, since the loading repeats its attempts by
    // itself.
    if (!isReady) {
      return isProcessing ? undefined : { label: KZ._('Try Again'), icon: Icons.refresh, onTap: refresh };
    }
    // Without a box there is nothing to enlarge: the whole picture is drawn even though isZoomed
    // starts as true.
    if (!boundingBox) return undefined;
    const onTap = () => setIsZoomed(!isZoomed);
    return isZoomed
      ? { label: KZ._('Show Whole Picture'), icon: Icons.fullscreen, onTap }
      : { label: KZ._('Enlarge Object'), icon: Icons.fullscreenExit, onTap };
  };
  const action = findAction();
  return (
    <div className={styles.image} style={{ width, height }}>
      <canvas ref={canvas} role="img" aria-label={source.name} hidden={!isReady} />
      <AnalyticRuleEventImageError state={picture.state} isProcessing={isProcessing} />
      {action && (
        <IconButton className={styles.button} label={action.label} onTap={action.onTap}>
          <Icon icon={action.icon} />
        </IconButton>
      )}
    </div>
  );
}
