export type BackupProblem =
  | 'undecryptable'
  | 'invalid'
  | 'corruptVersion'
  | 'corruptClientVersion'
  | 'newerVersion'
  | 'tooLarge'
  | 'secretsNotSaved';

/** Why a backup was not restored. The configuration is as it was. */
export class BackupError extends Error {
  constructor(readonly problem: BackupProblem) {
    super(`The backup was not restored: ${problem}`);
  }
}

/** Whatever else goes wrong with a backup comes from what it holds. */
export const problemOf = (reason: unknown): BackupProblem =>
  reason instanceof BackupError ? reason.problem : 'invalid';
