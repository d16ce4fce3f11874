import * as KZWEB2 from '../../../api-v2';
import { isRefusal } from '../../../api-v2/request/answers';
import VideoPushActions from '../../actions/VideoPushActions';
import { runLater } from '../../libs/flux/runLater';
import APIFetchStore from '../../stores/APIFetchStore';
import VideoPushStore from '../../stores/VideoPushStore';
import { type VideoPushMessageStatus, VideoPushMessageStatuses } from '../../types/VideoPushMessageStatuses';

const { transmitting, sent, failed, timeout } = VideoPushMessageStatuses;

/** After so many answers that a message still waits, its display won't fetch it any more. */
const SENT_MESSAGE_TIMEOUT_POLL_COUNT = 20;

/** Milliseconds after which a question about a message is given up, and asked again. */
const ANSWER_TIMEOUT = 5000;

/** The messages that somebody has asked for and had no answer yet. */
const asked = new WeakSet<KZWEB2.VideoPushMessage>();

/** A session that has ended during a pause would be refused, which says nothing of the message. */
export function followMessages(): void {
  if (APIFetchStore.isRefreshing()) return;
  for (const { message, pollCount } of VideoPushStore.getMessagesOnTheirWay()) {
    if (asked.has(message)) continue;
    asked.add(message);
    message.getStatus((outcome, state) => {
      const count = pollCount + 1;
      const status = decideStatus(outcome, state?.status, count);
      runLater(() => {
        asked.delete(message); // no sooner, or a poll in between would ask once too often
        VideoPushActions.setMessageStatus({ message, status, pollCount: count });
      });
    }, ANSWER_TIMEOUT);
  }
}

function decideStatus(
  outcome: KZWEB2.ResponseStatus,
  state: string | undefined,
  pollCount: number,
): VideoPushMessageStatus {
  if (isRefusal(outcome)) return failed;
  if (state === KZWEB2.VideoPushStatuses.sent) return sent;
  return pollCount < SENT_MESSAGE_TIMEOUT_POLL_COUNT ? transmitting : timeout;
}
