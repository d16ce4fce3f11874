/*
 * Shows the time and state of one sent message as text, coloured by how it went. Without a message
 * the text has a dash and no colour class is added.
 */
import textStyles from '../../common/texts.module.css';
import { classNames } from '../../libs/classNames';
import { formatString, timeText } from '../../libs/UiUtils';
import type { SentMessage } from '../../stores/VideoPushStore';
import { VideoPushMessageStatuses } from '../../types/VideoPushMessageStatuses';
import { deliveryTexts } from './deliveryTexts';
import styles from './VideoPushMessageStatus.module.css';

const { unknown, failed, timeout } = VideoPushMessageStatuses;

/** How far the last message to a display has come, and since when. */
export function VideoPushMessageStatus({ sent }: { sent?: SentMessage }) {
  return (
    <span className={classNames(textStyles.threeLines, sent && styles[getColor(sent)])}>
      {formatString(KZ._('Status: {0}'), [sent ? describe(sent) : '-'])}
    </span>
  );
}

const describe = ({ status, time }: SentMessage) =>
  formatString(KZ._('{0} {1}'), [timeText(time), KZ._(deliveryTexts[status])]);

/**
 * The results are class names of the style sheet. Any status but the three named above counts as
 * good, so a newly added kind of failure has to be listed here.
 */
function getColor({ status }: SentMessage): 'plain' | 'bad' | 'good' {
  if (status === unknown) return 'plain';
  return status === failed || status === timeout ? 'bad' : 'good';
}
