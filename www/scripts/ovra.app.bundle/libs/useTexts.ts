import { useSyncExternalStore } from 'react';

/**
 * Draws the component again when the texts of the user's language come late, or newer ones than those that were kept. What it draws
 * follows, but for a component in `memo`: that one calls this itself.
 */
export function useTexts(): void {
  useSyncExternalStore(KZ.listen, () => KZ.getLocale());
}
