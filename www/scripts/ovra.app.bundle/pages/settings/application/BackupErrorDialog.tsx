import { AlertDialog } from '../../../common/components/AlertDialog';

type BackupErrorDialogProps = {
  /** Empty while there is none. */
  problem: string;
  onDismiss: () => void;
};

/** Says why there is no backup. */
export const BackupErrorDialog = ({ problem, onDismiss }: BackupErrorDialogProps) =>
  problem && <AlertDialog onDismiss={onDismiss}>{problem}</AlertDialog>;
