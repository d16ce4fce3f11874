import { _ } from '../core/texts';

/** The attributes that hold words. */
const WORDY = ['title', 'placeholder', 'aria-label'];

/** Puts what stands in the markup of a page, which is written in English, into the user's language. */
export function translateMarkup(container: HTMLElement): void {
  const walker = document.createTreeWalker(container, NodeFilter.SHOW_TEXT);
  while (walker.nextNode()) {
    const { currentNode: node } = walker;
    const text = node.nodeValue?.trim();
    if (text) node.nodeValue = node.nodeValue?.replace(text, () => _(text)) ?? '';
  }
  for (const name of WORDY) {
    for (const element of container.querySelectorAll(`[${name}]`)) {
      element.setAttribute(name, _(element.getAttribute(name) ?? ''));
    }
  }
}
