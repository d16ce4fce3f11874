import type { SystemEntry } from '../core/records';
import { _ } from '../core/texts';

/** What the user reads where a system has refused a log-in. */
export const refusalTextOf = ({ refusalReason }: Pick<SystemEntry, 'refusalReason'>): string =>
  refusalReason ?? _('Login failed. Invalid username/password.');
