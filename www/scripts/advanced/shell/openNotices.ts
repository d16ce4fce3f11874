/*
 * Fetches the notices, puts them into the .licensesContainer of the given element and shows that
 * element in a modal. If the modal is open already, only the markup is renewed.
 */
import { pages } from '../../api-v2/head/pages';
import { publish } from '../core/bus';
import { fetchMarkup } from '../core/fetchMarkup';
import { _ } from '../core/texts';
import { openModal } from '../kit/modal/openModal';
import { showAlert } from '../kit/modal/showAlert';

let isOpen = false;

/** Shows the notices about the open-source libraries in the client, which the web service keeps. */
export async function openNotices(content: HTMLElement): Promise<void> {
  // A failed request becomes undefined, so the caller gets an alert and no rejected promise.
  const notices = await fetchMarkup(pages.license).catch(() => undefined);
  if (notices === undefined) return showAlert(_('The notices could not be loaded.'));
  const container = content.querySelector('.licensesContainer');
  if (container) container.innerHTML = notices;
  if (!isOpen) {
    openModal({
      title: _('Open-source notices'),
      size: { width: 610, maxHeight: 500 },
      content,
      buttons: { ok: { text: 'OK' } }, // in every language
      onClosed: () => {
        isOpen = false;
        // The markup goes when the modal closes, as the next call fetches it anew.
        container?.replaceChildren();
      },
    });
  }
  isOpen = true;
  publish('licenseDialogDisplayed');
}
