import { MessageDialog } from './common/components/MessageDialog';

/** The dialogs that belong to no page. */
export const GlobalDialogContainer = () => <MessageDialog />;
