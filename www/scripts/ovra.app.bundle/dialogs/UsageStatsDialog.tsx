/*
 * Asks for consent to usage statistics and writes the answer to the state container. Two things
 * hold the dialog back: a press that is still under way when it mounts, and a configuration offer
 * or message dialog. The first is waited for once, while the second is read from ApplicationStore
 * and can close the dialog again later. Both buttons, and closing without an answer, end in the
 * same function.
 */
import { untilReleased } from '@brinmoor/presses';
import { useEffect, useState } from 'react';
import { Button } from '../common/buttons/Button';
import { TextButton } from '../common/buttons/TextButton';
import { Dialog } from '../common/components/Dialog';
import { openInSystemBrowser } from '../libs/device/UrlUtils';
import { OemContent } from '../libs/OemContent';
import { useStores } from '../libs/useStores';
import ApplicationStore from '../stores/ApplicationStore';
import { stateContainer } from '../stores/container';
import { confirmSendStatsDialog } from '../stores/container/app';
import { setEnableUsageStats } from '../stores/container/settings';
import styles from './UsageStatsDialog.module.css';

/**
 * Both dispatches are needed: the setting alone leaves the question due, and only the confirmation
 * settles it.
 */
function answer(isAllowed: boolean): void {
  stateContainer.dispatch(setEnableUsageStats(isAllowed));
  stateContainer.dispatch(confirmSendStatsDialog());
}
const allow = () => answer(true);
const decline = () => answer(false);

/** Asks whether usage statistics may be sent. Whoever closes it without an answer has not agreed. */
export function UsageStatsDialog() {
  // Without an address the whole line about the policy is left out.
  const { privacyPolicy } = OemContent.url;
  const isWaiting = useStores(
    () => ApplicationStore.isConfigurationOffered() || ApplicationStore.getMessageDialogData() !== null,
  );
  // Starts as false, so the first drawing is closed even when nothing is being held.
  const [isReleased, setReleased] = useState(false);
  // Promise.resolve accepts a promise as well as a plain value, so both cases open the dialog
  // through the same path.
  useEffect(() => {
    // It would take the focus from what is being held.
    void Promise.resolve(untilReleased()).then(() => setReleased(true));
  }, []);
  return (
    <Dialog
      isOpen={isReleased && !isWaiting}
      title={KZ._('Usage Statistics')}
      onRequestClose={decline}
      buttons={() => (
        <>
          <TextButton onTap={allow}>{KZ._('Allow')}</TextButton>
          <TextButton onTap={decline}>{KZ._('Decline')}</TextButton>
        </>
      )}
    >
      <p>
        {KZ._(
          'Help improve this application by allowing the collection of usage statistics. This selection can be changed at any point on the settings page.',
        )}
      </p>
      {privacyPolicy && (
        <div className={styles.privacy}>
          {KZ._('Review Privacy Policy:')}
          <Button role="link" className={styles.link} onTap={() => openInSystemBrowser(privacyPolicy)}>
            {KZ._('Privacy Policy')}
          </Button>
        </div>
      )}
    </Dialog>
  );
}
