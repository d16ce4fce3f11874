/** Gives the page `seenAt`: when each message of an event was first on a card, in milliseconds since 1970. */
Object.assign(window, {
  seenAt: (() => {
    const seenAt: Record<string, number> = {};
    new MutationObserver(() => {
      for (const { textContent } of document.querySelectorAll('li p'))
        if (textContent?.startsWith('Event ')) seenAt[textContent] ??= Date.now();
    }).observe(document, { childList: true, characterData: true, subtree: true });
    return seenAt;
  })(),
});
