import { toBytes } from '../../libs/byteTexts';
import { NetworkUtils } from '../../libs/connection/NetworkUtils';
import { openedAddresses } from '../../libs/connection/OvraUtils';
import { SUCCESSOR_PAGES } from '../../libs/device/UrlUtils';
import { Logger } from '../../libs/Logger';
import { OemContent } from '../../libs/OemContent';

const logger = Logger.getLogger('UrlManager');

/** Links of the application's own scheme open it, and do nothing more. */
const OWN_SCHEME = 'vura:';

/** Both get whatever anybody cares to send. */
type Callbacks = { import?: (address: string) => void; importContent?: (text: string) => void };

/** Takes the addresses and contents that the phone opens with the application, and passes them on as backups. */
export class UrlManager {
  #callbacks: Callbacks;

  constructor(callbacks: Callbacks) {
    this.#callbacks = callbacks;
    window.handleOpenURL = (address) => this.#openAddress(address);
    window.handleOpenContent = (base64) => this.#openContent(base64);

    if (!window.unprocessedUrls) logger.warn('env has not been prepared for receiving URLs on open');
    for (const address of window.unprocessedUrls?.splice(0) ?? []) this.#openAddress(address);
    for (const base64 of window.unprocessedContents?.splice(0) ?? []) this.#openContent(base64);
  }

  cleanup(): void {
    window.handleOpenURL = undefined;
    window.handleOpenContent = undefined;
    this.#callbacks = {};
  }

  #openAddress(text: string): void {
    const address = NetworkUtils.parse(text);
    logger.debug('handleOpenURL', address ? describe(address) : 'no address');
    if (!address || address.protocol === OWN_SCHEME || isOwnPage(address)) return;
    this.#callbacks.import?.(address.href);
  }

  #openContent(base64: string): void {
    const text = decodeContent(base64);
    if (text) this.#callbacks.importContent?.(text);
  }
}

/** For the log. Behind a scheme such as "data:" stands no place, but the content itself. */
const describe = ({ protocol, host, pathname }: URL): string =>
  pathname.startsWith('/') ? `${protocol}//${host}${pathname}` : protocol;

/** The phone also reports what the application itself has opened in the system browser, be it in an earlier run. */
const isOwnPage = ({ href }: URL): boolean =>
  [OemContent.url, OemContent.support, SUCCESSOR_PAGES]
    .flatMap((group) => Object.values(group))
    .concat(...openedAddresses)
    .some((page) => NetworkUtils.parse(page)?.href === href);

function decodeContent(base64: string): string | undefined {
  try {
    return asUtf8(atob(base64));
  } catch {
    return undefined; // no base64, so nothing that could be offered
  }
}

function asUtf8(bytes: string): string {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(toBytes(bytes));
  } catch {
    return bytes; // an encrypted backup, perhaps
  }
}
