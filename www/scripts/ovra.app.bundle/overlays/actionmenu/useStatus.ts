import { noop } from 'es-toolkit';
import { useCallback, useSyncExternalStore } from 'react';
import type { ActionMenuItemData } from '../../types/ActionMenu';

/** The status of an item as a text, which follows the store that the status comes from. */
export function useStatus(status: ActionMenuItemData['status'] = ''): string {
  const store = typeof status === 'string' ? undefined : status.store;
  const listen = useCallback((onChange: () => void) => store?.listen(onChange) ?? noop, [store]);
  return useSyncExternalStore(listen, typeof status === 'string' ? () => status : status.value);
}
