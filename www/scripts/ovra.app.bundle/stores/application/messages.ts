import { generateShortId } from '../../libs/GeneralUtils';
import { UxConstants } from '../../libs/UxConstants';
import type { Snackbar, SnackbarData } from '../../types/Snackbar';

export const createSnackbar = (data: SnackbarData): Snackbar => ({
  ...data,
  id: data.id ?? generateShortId(),
  timeout: data.timeout ?? UxConstants.timeout.medium,
});

export const createViewReducedSnackbar = (): Snackbar =>
  createSnackbar({
    message: KZ._('This view has more panels than this device can show. The last ones are left out.'),
    timeout: UxConstants.timeout.slow,
  });

export const createTourReducedSnackbar = (): Snackbar =>
  createSnackbar({
    message: KZ._(
      'Some views of this tour have more panels than this device can show. The last ones are left out.',
    ),
    timeout: UxConstants.timeout.slow,
  });

/** The very same list when there is nothing to remove. */
export function removeById<Item extends { id: string }>(items: readonly Item[], id: string): readonly Item[] {
  const others = items.filter((item) => item.id !== id);
  return others.length < items.length ? others : items;
}
