/** What stays within reach and is read out whatever is open, such as a snackbar. */
const BESIDE_LAYERS = '[data-beside-layers]';

/** Makes all of the document inert but this element, also what is drawn later, until the returned function is called. */
export function isolate(element: Element): () => void {
  const covered: Element[] = [];
  const observer = new MutationObserver(() => coverChildren(document.body));

  function coverChildren(parent: Element): void {
    observer.observe(parent, { childList: true });
    for (const child of parent.children) {
      // What is inert already has been made so by its owner, who will also end that.
      if (child === element || child.matches(`[inert], ${BESIDE_LAYERS}`)) continue;
      if (child.contains(element) || child.querySelector(BESIDE_LAYERS)) coverChildren(child);
      else {
        child.toggleAttribute('inert', true);
        covered.push(child);
      }
    }
  }

  coverChildren(document.body);
  return () => {
    observer.disconnect();
    for (const child of covered) child.removeAttribute('inert');
  };
}
