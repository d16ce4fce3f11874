import {
  VideoPushMessageStatuses as statuses,
  type VideoPushMessageStatus,
} from '../../types/VideoPushMessageStatuses';

/** How far a message has come, in a word. Untranslated. */
export const deliveryTexts: Readonly<Record<VideoPushMessageStatus, string>> = {
  [statuses.unknown]: KZ.N_('Unknown State'),
  [statuses.pending]: KZ.N_('Pending'),
  [statuses.transmitting]: KZ.N_('Transmitting'),
  [statuses.sent]: KZ.N_('Sent'),
  [statuses.failed]: KZ.N_('Failed'),
  [statuses.timeout]: KZ.N_('Timeout Reached'),
};
