import { MessageDialog } from './common/components/MessageDialog';
import { ApplyDefaultsDialog } from './dialogs/ApplyDefaultsDialog';
import { InactivityCountdownDialog } from './dialogs/InactivityCountdownDialog';
import { InactivityTimeoutDialog } from './dialogs/InactivityTimeoutDialog';
import { LoginDialog } from './dialogs/LoginDialog';
import { RestoreDialog } from './dialogs/RestoreDialog';

/** The dialogs that belong to no page. Each shows itself while its store has something to show. */
export const GlobalDialogContainer = () => (
  <>
    <MessageDialog />
    <LoginDialog />
    <RestoreDialog />
    <ApplyDefaultsDialog />
    <InactivityCountdownDialog />
    <InactivityTimeoutDialog />
  </>
);
