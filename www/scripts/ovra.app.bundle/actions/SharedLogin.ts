import { steadyNow } from '@brinmoor/chain';
import { delay, isEqual } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';

/** Milliseconds for which the recorder that tries a log-in first holds up the others. It may be silent. */
const PATIENCE = 2000;

/** The same for each that tries it while others are silent, and none has refused it. */
const INTERVAL = 250;

/** Milliseconds after which one recorder tries it first again: the password may have been changed in a pause. */
const TRUST = 60_000;

/**
 * Minutes from a refusal to the next try, by the number of refusals. The second recorder needn't wait, since the first may be the only
 * one that has another password.
 */
const PAUSES = [0, 0, 1, 5, 15, 2 * 60, 8 * 60];
const LONGEST_PAUSE = 24 * 60;

export type Login = { username: string; password: string };

/** Times are by `steadyNow`. */
type Verdict =
  | { state: 'unknown' }
  | { state: 'accepted'; at: number }
  | { state: 'refused'; at: number; times: number; status: KZWEB2.ResponseStatus };

/** What keeps the next recorder from trying it: that one is doing so, or, for so many milliseconds, that some have refused it. */
type Hold =
  | { reason: 'trial'; trial: Promise<void> }
  | { reason: 'refusal'; status: KZWEB2.ResponseStatus; pause: number };

/**
 * A log-in with which several recorders of a web service are opened. They may all ask one directory for the password, which locks the
 * account after a few wrong ones. So one recorder tries it first.
 */
export class SharedLogin {
  #verdict: Verdict = { state: 'unknown' };
  #unanswered = 0;
  #trial: Promise<void> | undefined;

  constructor(readonly login: Login) {}

  getHold(): Hold | undefined {
    if (this.#verdict.state === 'refused') {
      const { at, times, status } = this.#verdict;
      const pause = at + (PAUSES[times] ?? LONGEST_PAUSE) * 60_000 - steadyNow();
      if (pause > 0) return { reason: 'refusal', status, pause };
    }
    return this.#trial && !this.#isTrusted() ? { reason: 'trial', trial: this.#trial } : undefined;
  }

  /** To be called whenever a recorder tries it. */
  follow(outcome: Promise<KZWEB2.ResponseStatus>): void {
    const patience = this.#unanswered > 0 && this.#verdict.state !== 'refused' ? INTERVAL : PATIENCE;
    this.#unanswered += 1;
    const answer = outcome.then((status) => {
      this.#unanswered -= 1;
      this.#hear(status);
    });
    const trial = Promise.race([answer, delay(patience)]).then(() => {
      if (this.#trial === trial) this.#trial = undefined;
    });
    this.#trial = trial;
  }

  #hear(status: KZWEB2.ResponseStatus): void {
    const at = steadyNow();
    if (status.success) {
      this.#verdict = { state: 'accepted', at };
    } else if (isWrong(status) && !this.#isTrusted()) {
      const times = this.#verdict.state === 'refused' ? this.#verdict.times + 1 : 1;
      this.#verdict = { state: 'refused', at, times, status };
    }
  }

  #isTrusted = () => this.#verdict.state === 'accepted' && steadyNow() - this.#verdict.at < TRUST;
}

/** Not where a recorder has another reason: that says nothing of the password. */
const isWrong = ({ errorCode, isPresumed }: KZWEB2.ResponseStatus) =>
  errorCode === KZWEB2.serverLoginError.invalidCredentials && !isPresumed;

const known = new WeakMap<KZWEB2.Service, readonly SharedLogin[]>();

export function findSharedLogin(service: KZWEB2.Service, login: Login): SharedLogin {
  const logins = known.get(service) ?? [];
  const found = logins.find((each) => isEqual(each.login, login));
  if (found) return found;
  const added = new SharedLogin(login);
  known.set(service, [...logins, added]);
  return added;
}

export const forgetSharedLogins = (service: KZWEB2.Service): void => void known.delete(service);
