/*
 * Tells the user in an alert that the chosen search failed.
 */
import { _ } from '../../core/texts';
import { showAlert } from '../../kit/modal/showAlert';

export const tellOfFailure = (): void =>
  showAlert(_('The selected search request has failed.  Please try again later.'));
