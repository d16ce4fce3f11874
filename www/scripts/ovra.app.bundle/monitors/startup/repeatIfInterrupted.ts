import { runLater } from '../../libs/flux/runLater';
import ApplicationStore from '../../stores/ApplicationStore';

/**
 * Ends some work when the application is paused, and begins it anew when the application or the network is back,
 * until the returned function is called.
 */
export function repeatIfInterrupted(start: (isRepeat: boolean) => () => void): () => void {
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

  // The loss of the network ends nothing: a device that takes itself for offline may well reach a web service.
  let wasOffline = ApplicationStore.isAppOffline();
  const unsubscribe = ApplicationStore.listen(({ paused, isOffline }) => {
    if (paused || (wasOffline && !isOffline)) end();
    wasOffline = isOffline;
    runLater(begin);
  });
  begin();
  return () => {
    isWanted = false;
    unsubscribe();
    end();
  };
}
