import { runLater } from '../../libs/flux/runLater';
import ApplicationStore from '../../stores/ApplicationStore';

/**
 * Ends some work when the application is paused and begins it anew when it is back, until the returned function is
 * called.
 */
export function whileInForeground(start: (isRepeat: boolean) => () => void): () => void {
  let isWanted = true;
  let isRepeat = false;
  let stop: (() => void) | undefined;

  const begin = () => {
    if (!isWanted || stop || ApplicationStore.isAppPaused()) return;
    stop = start(isRepeat);
    isRepeat = true;
  };
  const end = () => {
    stop?.();
    stop = undefined;
  };

  const unsubscribe = ApplicationStore.listen(({ paused }) => (paused ? end() : runLater(begin)));
  begin();
  return () => {
    isWanted = false;
    unsubscribe();
    end();
  };
}
