import { publish, subscribe } from '../core/bus';
import { elementOf, type NodeConfig } from '../core/elements';
import { _ } from '../core/texts';
import { type Modal, openModal } from '../kit/modal/openModal';

/** In pixels. */
const SIZE = { width: 275, height: 360 };

/** Says which client this is, and leads to the notices about what it is made of. */
export class AboutDialog {
  readonly #content: HTMLElement;
  #dialog: Modal<never> | undefined;

  constructor({ node = 'about' }: NodeConfig = {}) {
    const content = elementOf(node);
    this.#content = content;
    const date = readBuildDate();
    for (const place of content.querySelectorAll('.buildDate')) {
      place.textContent = date;
      place.closest('p')?.toggleAttribute('hidden', date === '');
    }
    for (const button of content.querySelectorAll('.dismissButton')) {
      button.addEventListener('click', () => this.#dialog?.close());
    }
    content.querySelector('#licenseInfo')?.addEventListener('click', () => publish('displayLicenseDialog'));
    subscribe('displayAboutDialog', () => this.#open());
  }

  #open(): void {
    this.#dialog ??= openModal({
      title: _('About'),
      size: SIZE,
      content: this.#content,
      onClosed: () => {
        this.#dialog = undefined;
      },
    });
    publish('aboutDialogDisplayed');
  }
}

/** When the client was built, as a date of the user's time zone. Empty where the page doesn't tell. */
function readBuildDate(): string {
  const time = new Date(Number.parseInt(document.getElementById('buildDate')?.textContent ?? '', 10));
  if (Number.isNaN(time.getTime())) return '';
  const twoDigits = (number: number) => `${number}`.padStart(2, '0');
  return _('mm/dd/yy')
    .replace('mm', twoDigits(time.getMonth() + 1))
    .replace('dd', twoDigits(time.getDate()))
    .replace('yy', `${time.getFullYear()}`);
}
