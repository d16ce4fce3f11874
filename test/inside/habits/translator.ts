import type { End } from './replace';

const FORBIDDEN = '[translate="no"], :has(meta[name="google"][content="notranslate"])';

/** A translator puts elements of its own in the place of all texts, also of those that come later, unless the page forbids it. */
export function translatePage(): End {
  const observer = new MutationObserver(() => {
    const { documentElement: page, body } = document;
    if (!body || page.matches(FORBIDDEN)) return;
    for (const text of listTexts(body)) {
      const translated = document.createElement('font');
      translated.textContent = text.data;
      text.replaceWith(translated);
    }
  });
  observer.observe(document, { childList: true, subtree: true });
  return () => observer.disconnect();
}

function listTexts(body: HTMLElement): Text[] {
  const walker = document.createTreeWalker(body, NodeFilter.SHOW_TEXT);
  const texts: Text[] = [];
  while (walker.nextNode()) texts.push(walker.currentNode as Text);
  return texts.filter(
    ({ data, parentElement }) => data.trim() && !parentElement?.closest('font, script, style'),
  );
}
