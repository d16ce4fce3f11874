import { formatString } from '@brinmoor/localization/formatString';
import type { User } from '../../../api-v2/admin/User';
import { accountTypes, serverManagementFeatures } from '../../../api-v2/head/permissionTables';
import type { Server } from '../../../api-v2/Server';
import { _ } from '../../core/texts';

/** What the form is about. An account is here as the recorder has it, and never as it was typed. */
export type Subject =
  | { readonly is: 'nothing' }
  | { readonly is: 'account'; readonly user: User }
  | {
      readonly is: 'newAccount';
      readonly accountType: number;
      /** The account that the recorder seems to have no more. */
      readonly former?: User;
    };

/** The account that every recorder has. Nothing of it can be changed but its password. */
export const isAdministrator = ({ username }: User): boolean => username.toLowerCase() === 'admin';

/** Whether another party looks after all accounts of a system. */
export const areUsersManaged = (server: Server | undefined): boolean =>
  server?.managedFeatures.includes(serverManagementFeatures.users) === true;

/** The form's title, and what the user has to know of it. */
export function describeSubject(subject: Subject, server: Server | undefined) {
  return { name: nameOf(subject), note: formatString(noteOf(subject, server), [server?.name]) };
}

function nameOf(subject: Subject): string {
  if (subject.is === 'account') return subject.user.username;
  return subject.is === 'newAccount' ? _('New User') : _('User');
}

function noteOf(subject: Subject, server: Server | undefined): string {
  if (areUsersManaged(server)) {
    return _('The users of {0} are managed elsewhere, and can only be read here.');
  }
  if (subject.is === 'nothing') return _('Choose a user to see what the account may do.');
  if (subject.is === 'newAccount') return _('New account on {0}');
  if (subject.user.isManaged) return _('This account is managed elsewhere, and can only be read here.');
  return subject.user.accountType === accountTypes.ldap
    ? _('LDAP account on {0}')
    : _('Local account on {0}');
}
