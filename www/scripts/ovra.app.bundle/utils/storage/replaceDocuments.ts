import { mapValues, sumBy } from 'es-toolkit';
import { credentials } from '../../libs/device/credentials';
import { DeviceUtils } from '../../libs/device/DeviceUtils';
import { BackupError } from '../../types/BackupError';
import { countSecrets, readText, referencesIn, toStoredText, withoutWriting } from './documents';
import { hasRoomFor, writeTogether } from './journal';

/** Far more than any site has log-ins. The vault takes one after another, and would be busy for hours. */
const MOST_SECRETS = 2000;

/** By storage key. */
export type Documents = Readonly<Record<string, object>>;

/** Changes all stores in one synchronous run, and commits their documents. Takes the change back if that throws. */
type Change = (commit: (documents: Documents) => void) => void;

/**
 * Replaces every document so that, wherever the application is ended, the next start finds either all the old ones
 * with their secrets or all the new ones with theirs. One call at a time.
 *
 * @param incoming what the stores are about to be given, with an entry for every key
 */
export async function replaceDocuments(incoming: Documents, change: Change): Promise<void> {
  if (!DeviceUtils.deviceSupportsStorageType('localStorage')) return change(() => undefined);
  checkRoom(incoming);

  const keys = Object.keys(incoming);
  const getNamedSecrets = () => keys.flatMap((key) => [...referencesIn(readText(key))]);
  let replacedSecrets: readonly string[] = [];
  try {
    await credentials.preserveDuring(async () => {
      await saveSecrets(incoming);
      const oldSecrets = getNamedSecrets();
      withoutWriting(() => change(commit));
      replacedSecrets = oldSecrets;
    });
  } finally {
    const needed = new Set([...replacedSecrets, ...getNamedSecrets()]);
    for (const key of keys) credentials.removeOthers(key, needed);
  }
  // A web view takes seconds to bring local storage to the disk. Killed before, it comes back with the old documents.
  credentials.abandonOthers(new Set(getNamedSecrets()));
}

/** Before anything is touched: a change that is taken back has ended every log-in. */
function checkRoom(documents: Documents): void {
  const texts = mapValues(documents, (document) => JSON.stringify(document));
  if (!hasRoomFor(texts)) throw new BackupError('tooLarge');
  const secrets = sumBy(Object.values(texts), countSecrets);
  if (secrets > MOST_SECRETS) throw new BackupError('tooLarge');
  if (secrets > 0 && credentials.isLocked) throw new BackupError('secretsNotSaved');
}

async function saveSecrets(documents: Documents): Promise<void> {
  const kept = Object.entries(documents).flatMap(([key, document]) => {
    const ids = [...referencesIn(toStoredText(key, document))];
    return ids.filter((id) => credentials.get(id) !== undefined);
  });
  await credentials.settled();
  if (!kept.every((id) => credentials.isSaved(id))) throw new BackupError('secretsNotSaved');
}

function commit(documents: Documents): void {
  const texts = mapValues(documents, (document, key) => toStoredText(key, document));
  if (!writeTogether(texts)) throw new BackupError('tooLarge');
}
