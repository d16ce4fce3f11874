import { mapValues, sumBy } from 'es-toolkit';
import { credentials } from '../../libs/device/credentials';
import { DeviceUtils } from '../../libs/device/DeviceUtils';
import { BackupError } from '../../types/BackupError';
import type { StoredDocument } from '../../types/StoredDocument';
import { countSecrets } from './backupParts';
import { referencesIn, sharedDocuments, toStoredText, withoutWriting } from './documents';
import { ownTexts } from './ownTexts';
import { SENT_AGAIN } from './StorageKeys';
import { readText } from './storedTexts';
import { hasRoomFor, writeTogether } from './writeTogether';

/** Far more than any site has log-ins. The vault takes one after another, and would be busy for hours. */
const MOST_SECRETS = 2000;

/** By storage key. */
export type Documents = Readonly<Record<string, object>>;

/**
 * Gives the stores these documents in one synchronous run, and commits what the stores make of them. Takes the change
 * back if that throws.
 */
type Change = (documents: Documents, commit: (documents: Documents) => void) => void;

/**
 * Replaces every document so that, wherever the application is ended, the next start finds either all the old ones
 * with their secrets or all the new ones with theirs. One call at a time.
 *
 * @param incoming an entry for every key; where there is no room for all, the stores are given less
 */
export async function replaceDocuments(incoming: Documents, change: Change): Promise<void> {
  if (!DeviceUtils.deviceSupportsStorageType('localStorage')) return change(incoming, () => undefined);
  const documents = makeRoom(incoming);
  checkSecrets(documents);

  const keys = Object.keys(documents);
  const getNamedSecrets = () => keys.flatMap((key) => [...referencesIn(readText(key))]);
  let replacedSecrets: readonly string[] = [];
  try {
    await credentials.preserveDuring(async () => {
      await saveSecrets(documents);
      const oldSecrets = getNamedSecrets();
      withoutWriting(() => change(documents, commit));
      replacedSecrets = oldSecrets;
    });
  } finally {
    const needed = new Set([...replacedSecrets, ...getNamedSecrets()]);
    for (const key of keys) credentials.removeOthers(key, needed);
  }
  // A web view takes seconds to bring local storage to the disk. Killed before, it comes back with the old documents.
  credentials.abandonOthers(new Set(getNamedSecrets()));
}

/** Leaves out what recorders send again, for as long as there is no room. */
function makeRoom(incoming: Documents): Documents {
  let documents = incoming;
  for (const { key, name } of SENT_AGAIN) {
    if (hasRoom(documents)) return documents;
    const { [name]: _sentAgain, ...others }: StoredDocument = { ...documents[key] };
    documents = { ...documents, [key]: others };
  }
  if (!hasRoom(documents)) throw new BackupError('tooLarge');
  return documents;
}

const hasRoom = (documents: Documents) =>
  hasRoomFor(mapValues(documents, (document) => JSON.stringify(document)));

/** Before anything is touched: a change that is taken back has ended every log-in. */
function checkSecrets(documents: Documents): void {
  const secrets = sumBy(Object.values(documents), (document) => countSecrets(JSON.stringify(document)));
  if (secrets > MOST_SECRETS) throw new BackupError('tooLarge');
  if (secrets > 0 && credentials.state === 'waiting') throw new BackupError('secretsNotSaved');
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
  ownTexts.open(); // they are those of the backup now
  for (const [key, text] of Object.entries(texts)) {
    if (sharedDocuments.has(key)) sharedDocuments.set(key, { own: text, stored: text });
  }
}
