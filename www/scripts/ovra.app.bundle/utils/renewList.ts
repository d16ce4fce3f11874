import type * as KZWEB2 from '../../api-v2';
import { isRefusal } from '../../api-v2/request/answers';
import { getListing } from '../actions/listings';
import ServerActions from '../actions/ServerActions';
import { runLater } from '../libs/flux/runLater';
import type { ListCall } from '../stores/aggregators/lookUp';

/**
 * Rights come with a log-in: one under which a list is refused that was there before is replaced. Some recorders list nothing to a
 * session that has ended.
 */
export function renewList(server: KZWEB2.Server, call: ListCall, onAnswer: (hasCome: boolean) => void): void {
  const end = getListing(server, call).beginRenewal(); // whoever shows it needn't ask as well
  call(server, (status) => {
    const judge = () => {
      end();
      onAnswer(status.success);
      if (isRefusal(status)) ServerActions.checkSessionError(server, false);
      else if (getListing(server, call).state === 'doubted') ServerActions.checkSession(server);
    };
    runLater(() => runLater(judge)); // the list takes the answer in between
  });
}
