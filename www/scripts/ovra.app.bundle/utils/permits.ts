import ApplicationActions from '../actions/ApplicationActions';
import { type Item, may, REFUSALS } from '../stores/aggregators/may';
import { renewRights } from './renewRights';

/** For whoever carries something out: whether the user may do it with any of these items. Where not, they are told so, and may try again a moment later. */
export function permits(right: keyof typeof REFUSALS, items: readonly Item[]): boolean {
  if (items.length === 0 || items.some((item) => may(right, item))) return true;
  ApplicationActions.setSnackbar({ message: KZ._(REFUSALS[right]) });
  renewRights(right, items);
  return false;
}
