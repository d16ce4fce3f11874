import { Mutex } from 'es-toolkit';
import ApplicationActions from '../../actions/ApplicationActions';
import ApplicationStore from '../../stores/ApplicationStore';
import { stateContainer } from '../../stores/container';
import { BackupError } from '../../types/BackupError';
import { documentIn } from '../../types/StoredDocument';
import { holdsForbiddenName } from '../storage/backupParts';
import { SECTIONS } from '../storage/container';
import { importStorageData, isBackup } from '../storage/importStorageData';
import { type Documents, replaceDocuments } from '../storage/replaceDocuments';

type Options = {
  /** The text of the built-in defaults, where it is they that are imported. */
  defaultsFile?: string;
  /** Calls the import off, as long as nothing has changed. */
  signal?: AbortSignal;
};

const oneAtATime = new Mutex();

/** Replaces the whole configuration, in the stores and in the storage, or fails and leaves it as it was. */
export async function importBackup(content: unknown, { defaultsFile, signal }: Options = {}): Promise<void> {
  await oneAtATime.acquire();
  try {
    // The record belongs to the installation. Without it, the next start would put the defaults over the backup.
    const processedDefaultsFile = defaultsFile ?? ApplicationStore.getProcessedDefaultsFile();
    const sections = { ...readSections(content), [ApplicationStore.storageKey]: { processedDefaultsFile } };
    await replaceDocuments(sections, (documents, commit) => {
      signal?.throwIfAborted();
      keepingRestoreFile(() => stateContainer.dispatch(importStorageData(documents, commit)));
    });
  } finally {
    oneAtATime.release();
  }
}

function readSections(content: unknown): Documents {
  if (!isBackup(content)) throw new BackupError('invalid');
  const sections = Object.fromEntries(SECTIONS.map((key) => [key, documentIn(content, key)]));
  if (holdsForbiddenName(JSON.stringify(sections))) throw new BackupError('invalid');
  return sections;
}

/** A backup that the user has opened is no part of the configuration: its dialog stays until it is answered. */
function keepingRestoreFile(reset: () => void): void {
  const [text, address] = [ApplicationStore.getRestoreFile(), ApplicationStore.getRestoreFileUri()];
  try {
    reset();
  } finally {
    ApplicationActions.reopenRestoreFile(text, address);
  }
}
