import { stateContainer } from '../../stores/container/index';
import { getDocuments } from './container';
import { sharedDocuments, toStoredText } from './documents';
import type { Documents } from './replaceDocuments';
import { readText } from './storedTexts';

/** Notes that the stores and what is stored agree, as after the one has become of the other. */
export function noteDocuments(documents: Documents = stateContainer.dispatch(getDocuments)): void {
  for (const [key, document] of Object.entries(documents))
    sharedDocuments.set(key, { own: toStoredText(key, document), stored: readText(key) });
}
