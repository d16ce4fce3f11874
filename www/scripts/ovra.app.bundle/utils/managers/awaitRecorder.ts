import type * as KZWEB2 from '../../../api-v2';
import { isRefusal } from '../../../api-v2/request/answers';
import { allowLoginAgain, getRefusal } from '../../actions/refusedLogins';
import ServerActions from '../../actions/ServerActions';
import ServerStore from '../../stores/ServerStore';
import { repeat } from '../repeat';
import { createLogin } from '../steps/createLogin';

/**
 * Logs in once more to a recorder that has refused it in words of its own, if it was merely off. These words tell nobody whether
 * the account has expired instead, and then another try would bring it nearer to being locked. But what the recorder answers to
 * those who have no log-in differs once it is back, and only then.
 */
export function awaitRecorder(server: KZWEB2.Server, refusal: KZWEB2.ResponseStatus): void {
  let first: string | undefined;
  let isAsking = false;
  const isWanted = () => ServerStore.isEnabled(server) && getRefusal(server) === refusal;
  const ask = async () => {
    isAsking = true;
    repetition.follow();
    const answer = await askWithoutLogin(server);
    isAsking = false;
    if (first !== undefined && answer && answer !== first && isWanted()) {
      allowLoginAgain(server);
      ServerActions.performLogin.defer(...createLogin(server));
    }
    first ??= answer;
    repetition.follow();
  };
  const getState = () => (isAsking ? 'asking' : 'failed');
  const repetition = repeat(server, () => (isWanted() ? getState() : 'notAsked'), ask);
  void ask();
}

/** Gives nothing but silence as an empty text. */
function askWithoutLogin(server: KZWEB2.Server): Promise<string> {
  return new Promise((resolve) =>
    server
      .withSession(server.id)
      .getCameras((status) =>
        resolve(status.success || isRefusal(status) ? `${status.success} ${status.errorText}` : ''),
      ),
  );
}
