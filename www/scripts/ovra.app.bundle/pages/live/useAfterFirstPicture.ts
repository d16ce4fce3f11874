import { useEffect, useState } from 'react';
import { untilThereIsTime } from '../../utils/untilThereIsTime';
import { preloadTools } from './lateTools';

/** Whether there is time for all else than the page's first picture. */
export function useAfterFirstPicture(): boolean {
  const [isAfter, setIsAfter] = useState(false);
  useEffect(() => {
    // It ends within seconds, also for a page that was left: the tools are there at its next visit then.
    void untilThereIsTime().then(() => {
      setIsAfter(true);
      preloadTools();
    });
  }, []);
  return isAfter;
}
