import { InactivityCountdownDialog } from './dialogs/InactivityCountdownDialog';
import { InactivityTimeoutDialog } from './dialogs/InactivityTimeoutDialog';
import { LoginDialog } from './dialogs/LoginDialog';

/** The dialogs that belong to no page, and that no start begins with. Each shows itself while its store has something to show. */
export const GlobalDialogContainer = () => (
  <>
    <LoginDialog />
    <InactivityCountdownDialog />
    <InactivityTimeoutDialog />
  </>
);
