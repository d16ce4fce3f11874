import ApplicationActions from '../actions/ApplicationActions';
import { late } from '../common/late';
import { useStores } from '../libs/useStores';
import ApplicationStore from '../stores/ApplicationStore';

// Only a phone opens files with the application, and it has all code with it.
const RestoreQuestion = late(async () => (await import('./RestoreQuestion')).RestoreQuestion);

/** Offers to replace the whole configuration with a backup that was opened with the application. */
export function RestoreDialog() {
  const { file, path } = useStores(() => ({
    file: ApplicationStore.getRestoreFile(),
    path: ApplicationStore.getRestoreFileUri(),
  }));
  if (!file) return null;
  return (
    <RestoreQuestion
      key={file}
      file={file}
      path={path}
      onClose={() => ApplicationActions.removeRestoreFile()}
    />
  );
}
