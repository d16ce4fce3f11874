import { use, useEffect } from 'react';
import { useStores } from '../../libs/useStores';
import SearchStore from '../../stores/SearchStore';
import type { OverlayProps } from '../OverlayProps';
import { PlayerContext } from '../PlayerContext';
import { SpeedSearchRenderer } from './SpeedSearchRenderer';

/** While the user drags through a recording, has the panel show pictures of wherever that leads. */
export function SpeedSearch({ camera, children }: Partial<OverlayProps>) {
  const player = use(PlayerContext);
  const isDragged = useStores(() => SearchStore.getSpeedSearch());
  useEffect(() => {
    if (!isDragged || !camera || !player.current) return;
    const renderer = new SpeedSearchRenderer(camera, player.current);
    return () => renderer.stop();
  }, [isDragged, camera, player]);
  return children;
}
