/** Gives the page `watchChanged`, which notes the elements of a kind that are changed from now on. What it returns tells them. */
Object.assign(window, {
  watchChanged(selector: string): () => Element[] {
    const changed = new Set<Element>();
    const note = (records: MutationRecord[]) => {
      for (const { target } of records) {
        const element = (target instanceof Element ? target : target.parentElement)?.closest(selector);
        if (element) changed.add(element);
      }
    };
    const observer = new MutationObserver(note);
    observer.observe(document, { subtree: true, childList: true, characterData: true, attributes: true });
    return () => {
      note(observer.takeRecords());
      observer.disconnect();
      return [...changed];
    };
  },
});
