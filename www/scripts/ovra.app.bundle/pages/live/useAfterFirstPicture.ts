import { useEffect, useState } from 'react';
import { untilThereIsTime } from '../../utils/untilThereIsTime';
import { preloadTools } from './lateTools';

/** Whether there is time for all else than the page's first picture. */
export function useAfterFirstPicture(): boolean {
  const [isAfter, setIsAfter] = useState(false);
  useEffect(() => {
    void untilThereIsTime().then(() => {
      setIsAfter(true);
      preloadTools();
    });
  }, []);
  return isAfter;
}
