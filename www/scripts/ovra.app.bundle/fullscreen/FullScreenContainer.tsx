import { useStores } from '../libs/useStores';
import UiStateStore from '../stores/UiStateStore';
import { FullScreen } from './FullScreen';

/** Covers the page while it has the whole screen. The application has one. */
export function FullScreenContainer() {
  const display = useStores(UiStateStore.getFullScreen);
  return <FullScreen display={display} />;
}
