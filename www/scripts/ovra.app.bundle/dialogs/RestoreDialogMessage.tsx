import { NetworkUtils } from '../libs/connection/NetworkUtils';
import { decodePart, withoutLogin } from '../libs/device/UrlUtils';
import { formatString } from '../libs/UiUtils';
import styles from './paragraphs.module.css';

/** What people know a backup by; empty where its address would tell them nothing. */
function nameOrigin(path: string): string {
  const address = NetworkUtils.parse(path);
  if (address?.protocol === 'http:' || address?.protocol === 'https:') return withoutLogin(address);
  return address?.protocol === 'file:' ? decodePart(address.pathname.split('/').at(-1) ?? '') : '';
}

/** Warns of what a restore does, and asks. `path` is the address of the backup, if it came from one. */
export function RestoreDialogMessage({ path }: { path: string }) {
  const origin = nameOrigin(path);
  return (
    <>
      <p className={styles.paragraph}>
        {KZ._(
          'Restoring settings will reset all current settings and apply the settings specified in the provided file. ',
        )}
        {KZ._('This operation cannot be undone.')}
      </p>
      <p className={styles.paragraph}>
        {origin
          ? formatString(KZ._('Do you wish to restore the settings from {0}?'), [origin])
          : KZ._('Do you wish to restore the provided settings?')}
      </p>
    </>
  );
}
