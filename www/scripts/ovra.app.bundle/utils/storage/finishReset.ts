import { DeviceUtils } from '../../libs/device/DeviceUtils';
import { SECTIONS } from './container';
import { emptyVaultAndLog } from './emptyDatabases';
import { JOURNAL_KEY } from './journal';
import { readText } from './storedTexts';

/**
 * Finishes a reset that was cut off. It has removed the documents first: where there are none, nobody needs what is kept
 * beside them. Call it at the start, before anything is logged.
 */
export async function finishReset(): Promise<void> {
  const hasDocuments = [JOURNAL_KEY, ...SECTIONS].some(readText);
  if (!hasDocuments && DeviceUtils.deviceSupportsStorageType('localStorage')) await emptyVaultAndLog();
}
