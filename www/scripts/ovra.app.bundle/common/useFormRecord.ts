import { useEffect, useEffectEvent } from 'react';
import UiStateActions from '../actions/UiStateActions';
import type { FormType, FormValues } from '../types/FormTypes';

/** Keeps the record of a form for as long as the component is shown: no typed password outlives its page. */
export function useFormRecord(id: FormType, initialData: FormValues): void {
  const create = useEffectEvent((id: FormType) =>
    UiStateActions.createForm.defer({ id, data: { ...initialData } }),
  );
  useEffect(() => {
    create(id);
    return () => UiStateActions.clearForm.defer(id); // deferred too, or it could overtake the creation
  }, [id]);
}
