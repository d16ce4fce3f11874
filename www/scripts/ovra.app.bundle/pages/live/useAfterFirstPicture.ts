import { useEffect, useState } from 'react';
import { UxConstants } from '../../libs/UxConstants';
import { useStores } from '../../libs/useStores';
import PanelStore from '../../stores/PanelStore';
import { preloadTools } from './lateTools';

/** Whether there is time for all else: a camera has shown its first picture, or none has for a while. */
export function useAfterFirstPicture(): boolean {
  const isPlaying = useStores(PanelStore.isPlaybackActive);
  const [isAfter, setIsAfter] = useState(false);
  if (isPlaying && !isAfter) setIsAfter(true);
  useEffect(() => {
    const timer = setTimeout(() => setIsAfter(true), UxConstants.timeout.medium);
    return () => clearTimeout(timer);
  }, []);
  useEffect(() => {
    if (isAfter) preloadTools();
  }, [isAfter]);
  return isAfter;
}
