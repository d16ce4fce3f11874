import type { Page } from 'playwright';

/** What each panel that is seen holds, or else says. Glyphs are characters of their own. */
export async function seen(page: Page): Promise<string[]> {
  const texts: string[] =
    await page.evaluate(`[...document.querySelectorAll('.VideoPanel')].flatMap((node, panel) =>
    node.offsetWidth > 0 ? KZ.controller.state.currentPanelItems.items[panel]?.name ?? node.textContent : [])`);
  return texts.map((text) =>
    text
      .replace(/\p{Co}/gu, '')
      .replace(/\s+/g, ' ')
      .trim(),
  );
}
