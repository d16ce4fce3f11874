import type { Id } from './Id';

export type LoginKind = 'recorder' | 'service' | 'archive' | 'device';

/** Who is logged in, and with what. */
export type SessionSteering = {
  /** Answers every log-in to the recorder of this id with an HTTP status; without one, the password counts again. */
  refuseLogins(recorder: Id, status?: number): void;
  /** Changes a user's password on a recorder. Sessions that are open stay so. */
  setPassword(recorder: Id, username: string, password: string): void;
  /** Lets nobody log in to a recorder any more with a token of an earlier log-in. Sessions that are open stay so. */
  revokeLoginTokens(recorder: Id): void;
  /** Answers every session check with `success` false. Log-ins and keep-alives, at the same path, work on. */
  refuseSessionChecks(isRefusing: boolean): void;
  /** Ends one log-in to a recorder, as if it had been idle for too long. */
  endSession(sessionId: string): void;
  /**
   * Ends every log-in, also those to the web service itself and to the cloud archive, and makes a new resource key, as its
   * restart does.
   */
  endSessions(): void;
  /** How many log-ins are open to one recorder. */
  openSessions(recorder: Id): number;
  /** How many log-ins are open to recorders, to the web service itself and to the cloud archive. */
  openLogins(): Record<LoginKind, number>;
  /**
   * What a client must tell nobody: every password that it was given or has tried, and all its tokens, sessions and keys.
   * `findSecrets` searches for them.
   */
  secrets(): string[];
};
