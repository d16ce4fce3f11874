import type * as KZWEB2 from '../../../api-v2';
import type { ClientView } from '../../types/ClientView';

/** Not built yet. */
export const createLiveViewRestorer = (_storedView: ClientView | undefined) => (_service: KZWEB2.Service) =>
  undefined;
