import type * as KZWEB2 from '../../api-v2';
import { lookFor } from '../actions/lookFor';
import ServerActions from '../actions/ServerActions';
import { appFlux } from '../libs/appFlux';
import { runLater } from '../libs/flux/runLater';
import ApplicationStore from '../stores/ApplicationStore';

type Limits = {
  /** Whether there has been no other log-in since the question was sent. */
  isSameLogin: () => boolean;
  /** Whether nobody waits any more, as after a pause. There is a `false` then, however short the pause is. */
  isOver: () => boolean;
  /** Milliseconds after which there is a `false` as well. */
  patience: number;
};

/**
 * For a recorder that has refused what was asked: calls back with `true` once there is a new log-in, or with `false` if the old
 * one still holds, so that the refusal was meant.
 */
export function whenLoggedInAnew(
  server: KZWEB2.Server,
  { isSameLogin, isOver, patience }: Limits,
  onEnd: (isAnew: boolean) => void,
): void {
  const end = (isAnew: boolean) => {
    clearTimeout(timer);
    for (const unsubscribe of unsubscribes) unsubscribe();
    runLater(() => onEnd(isAnew));
  };
  const timer = setTimeout(() => end(false), patience);
  const { performLoginSuccess, checkSession, checkSessionSuccess, checkSessionError } = ServerActions;
  const unsubscribes = [
    ApplicationStore.listen(() => isOver() && end(false)),
    appFlux.listenTo(performLoginSuccess, (login) => login.server === server && end(true)),
    appFlux.listenTo(checkSessionSuccess, (checked) => checked.server === server && end(!isSameLogin())),
    // Somebody waits for the log-in that this leads to.
    appFlux.listenTo(
      checkSessionError,
      (checked) => checked.server === server && runLater(() => lookFor(server)),
    ),
  ];
  checkSession.defer(server);
}
