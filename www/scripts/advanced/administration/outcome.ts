import type { ResponseStatus } from '../../api-v2';
import { isRefusal } from '../../api-v2/request/answers';
import { GENERAL_ERROR } from '../../api-v2/request/errorText';
import { groupBy } from '../../api-v2/util/groupBy';
import { _ } from '../core/texts';
import { showAlert } from '../kit/modal/showAlert';
import type { ConfigPage } from './ConfigPage';

/** How a change of a recorder has ended. One that was not answered may have been carried out all the same. */
export type Outcome = 'confirmed' | 'refused' | 'unanswered';

export function outcomeOf(status: ResponseStatus): Outcome {
  if (status.success) return 'confirmed';
  return isRefusal(status) || status.errorText !== GENERAL_ERROR ? 'refused' : 'unanswered';
}

/**
 * Stands above each failure: the user may look at something else by the time they read it.
 * @param subject what it is about, where that isn't the page's system itself
 */
export const describeSource = (page: ConfigPage, subject = ''): string =>
  [page.system?.server.name, subject].filter(Boolean).join('\n');

/** What a reading has brought. `lacking`: a list has come, without what was asked for. */
export type Reading = 'whole' | 'lacking' | 'failed';

/**
 * Why nothing was sent, since nobody knows what the recorder holds.
 * @param text what has failed
 * @param unread what could not be read
 */
export function describeUnread(reading: Reading, text: string, unread: string): string {
  const lacking = _('The system does not list this entry at the moment. It may have been deleted.');
  return [text, reading === 'lacking' ? lacking : unread].filter(Boolean).join('\n');
}

/**
 * What the user is to know of a change that was not confirmed.
 * @param text what has failed, which stands above the recorder's own reason
 */
export function describeFailure(status: ResponseStatus, text: string): string {
  const { errorText } = status;
  const reasons = {
    confirmed: '',
    refused: errorText === GENERAL_ERROR ? '' : errorText,
    unanswered: _('No answer has come, so the change may have been saved all the same.'),
  };
  return [text, reasons[outcomeOf(status)]].filter(Boolean).join('\n');
}

/** One of several changes that the user hears of together. */
export type Failure = { readonly name: string; readonly reason: string };

/** Names what has failed above the reason that it shares. */
export const describeFailures = (failures: readonly Failure[]): string =>
  [...groupBy(failures, ({ reason }) => reason)]
    .map(([reason, alike]) => [...alike.map(({ name }) => name), reason].filter(Boolean).join('\n'))
    .join('\n\n');

export const tellOfFailure = (status: ResponseStatus, text: string): void =>
  showAlert(describeFailure(status, text));
