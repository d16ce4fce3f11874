import { DeviceUtils } from '../../libs/device/DeviceUtils';
import { SECTIONS } from './container';
import { emptyLog, emptyVaultAndLog } from './emptyDatabases';
import { JOURNAL_KEY } from './journal';
import { readText, writeText } from './storedTexts';

/** Stands in local storage for as long as the log of the owner before may be there. */
export const LEFT_OVER = 'leftOver';

/**
 * Finishes a reset that was cut off. It has removed the documents first: where there are none, nobody needs what is kept
 * beside them. Call it at the start, before anything is logged.
 */
export async function finishReset(): Promise<void> {
  if (!DeviceUtils.deviceSupportsStorageType('localStorage')) return;
  const hasDocuments = [JOURNAL_KEY, ...SECTIONS].some(readText);
  if (hasDocuments && !readText(LEFT_OVER)) return;
  // Beside documents, the vault has passwords that are needed. It drops by itself what no document names.
  const isEmpty = await (hasDocuments ? emptyLog() : emptyVaultAndLog());
  if (isEmpty) localStorage.removeItem(LEFT_OVER);
  else writeText(LEFT_OVER, 'log');
}
