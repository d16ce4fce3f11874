import type * as KZWEB2 from '../../api-v2';
import type { LoginState } from '../../api-v2/server/renewLogin';
import { lookFor } from '../actions/lookFor';
import ServerActions from '../actions/ServerActions';
import { appFlux } from '../libs/appFlux';
import { runLater } from '../libs/flux/runLater';
import ApplicationStore from '../stores/ApplicationStore';

type Limits = {
  /** Whether there has been no other log-in since the question was sent. */
  isSameLogin: () => boolean;
  /** Whether nobody waits any more, as after a pause. The log-in is `missing` then, however short the pause is. */
  isOver: () => boolean;
  /** Milliseconds after which it is `missing` as well. */
  patience: number;
};

/** For a recorder that has refused what was asked: calls back once it is known what has become of its log-in. */
export function whenLoggedInAnew(
  server: KZWEB2.Server,
  { isSameLogin, isOver, patience }: Limits,
  onEnd: (login: LoginState) => void,
): void {
  const end = (login: LoginState) => {
    clearTimeout(timer);
    for (const unsubscribe of unsubscribes) unsubscribe();
    runLater(() => onEnd(login));
  };
  const timer = setTimeout(() => end('missing'), patience);
  const { performLoginSuccess, checkSession, checkSessionSuccess, checkSessionError } = ServerActions;
  const unsubscribes = [
    ApplicationStore.listen(() => isOver() && end('missing')),
    appFlux.listenTo(performLoginSuccess, (login) => login.server === server && end('renewed')),
    appFlux.listenTo(
      checkSessionSuccess,
      (checked) => checked.server === server && end(isSameLogin() ? 'holds' : 'renewed'),
    ),
    // Somebody waits for the log-in that this leads to.
    appFlux.listenTo(
      checkSessionError,
      (checked) => checked.server === server && runLater(() => lookFor(server)),
    ),
  ];
  checkSession.defer(server);
}
