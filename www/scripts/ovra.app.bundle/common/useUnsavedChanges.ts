import { useEffect, useEffectEvent } from 'react';
import { tellUnsaved } from '../utils/tellUnsaved';

/**
 * For a page whose changes count only once a button there applies them. Whoever leaves it otherwise hears of that, and can still apply
 * them.
 *
 * @param findApply gives what applies the changes, or nothing once that is done. It is called when the page has gone.
 */
export function useUnsavedChanges(findApply: () => (() => void) | undefined): void {
  const tell = useEffectEvent(() => {
    const apply = findApply();
    if (apply) tellUnsaved(KZ._('Apply'), apply);
  });
  useEffect(() => () => tell(), []);
}
