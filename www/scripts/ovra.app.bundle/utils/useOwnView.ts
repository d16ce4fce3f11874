import { useState } from 'react';
import EventMonitoringStore from '../stores/EventMonitoringStore';
import { restoreOwnView } from './restoreOwnView';

/**
 * For a page on which the user changes their live view. It calls the returned function first, which takes the live page
 * back from an event that has come since the page was opened: that has panels of its own, which the user doesn't mean.
 */
export function useOwnView(): () => void {
  const [isMeant] = useState(() => !isAside());
  return () => {
    if (isMeant && isAside()) restoreOwnView();
  };
}

const isAside = () => EventMonitoringStore.getRestoreAction() !== undefined;
