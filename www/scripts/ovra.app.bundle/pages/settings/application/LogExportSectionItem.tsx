/*
 * Fetches the log records, headed by a description of the installation, and passes them on as a
 * text file. The attempt covers the fetching, and the sharing follows from its success callback; a
 * failure in either stage is logged and shown in a snackbar.
 */
import ApplicationActions from '../../../actions/ApplicationActions';
import { PageSectionItem } from '../../../common/pageSections/PageSectionItem';
import { useAttempt } from '../../../dialogs/useAttempt';
import { Logger } from '../../../libs/Logger';
import ApplicationStore from '../../../stores/ApplicationStore';
import { handOverFiles } from '../../../utils/handOverFiles';
import { describeInstallation } from './describeInstallation';

const LOG_FILE = { title: 'log', extension: 'txt', mimeType: 'text/plain' };

/** Hands the log to the user as a file. */
export function LogExportSectionItem() {
  const { isRunning, run } = useAttempt();
  const exportLog = () => {
    // Drops the tap without a word: isRunning covers the time of fetching, isSharing that of a
    // file already being shared.
    if (isRunning || ApplicationStore.isSharing()) return;
    run(() => Logger.getRecords(describeInstallation()), {
      onSuccess: (records) =>
        void handOverFiles([{ ...LOG_FILE, content: String(records), time: new Date() }]).catch((reason) =>
          tellOfFailure('Export log file failed.', reason),
        ),
      onFailure: (reason) => tellOfFailure('Retrieval of log file failed.', reason),
    });
  };
  return (
    <PageSectionItem name={KZ.N_('Export Logs')} onTap={exportLog}>
      {KZ._('Export system logs.')}
    </PageSectionItem>
  );
}

function tellOfFailure(what: string, reason: unknown): void {
  Logger.error(what, reason);
  ApplicationActions.setSnackbar({ message: KZ._('The log could not be exported.') });
}
