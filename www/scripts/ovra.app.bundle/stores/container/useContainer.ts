import { useStores } from '../../libs/useStores';
import type { ContainerState } from './ContainerState';
import { stateContainer } from './index';

/** What a getter of the state container gives, as with `useStores`: `useContainer(getPageDimensions)`. */
export const useContainer = <Selection>(select: (state: ContainerState) => Selection): Selection =>
  useStores(() => select(stateContainer.getState()));
