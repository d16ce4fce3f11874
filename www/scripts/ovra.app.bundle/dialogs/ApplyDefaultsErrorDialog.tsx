/*
 * An alert with a single way out, whose owner has to stop drawing it when onDismiss is called.
 */
import { AlertDialog } from '../common/components/AlertDialog';

/**
 * Without content the default text is looked up at each drawing, not when the module loads.
 */
type ApplyDefaultsErrorDialogProps = { content?: string; onDismiss: () => void };

/** Tells that the built-in defaults could not be applied. */
export const ApplyDefaultsErrorDialog = ({
  content = KZ._(
    'An error occurred while restoring the defaults.  Please try again or contact your system administrator for assistance.',
  ),
  onDismiss,
}: ApplyDefaultsErrorDialogProps) => <AlertDialog onDismiss={onDismiss}>{content}</AlertDialog>;
