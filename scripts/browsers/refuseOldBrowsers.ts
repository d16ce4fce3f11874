import { createHash } from 'node:crypto';
import type { Plugin } from 'vite';

/** What the build's targets are the first of their browsers to have, and how any browser is asked for it. */
export const PROBES = {
  'javascript.builtins.Array.toSorted': '[].toSorted',
  'api.Document.adoptedStyleSheets': 'document.adoptedStyleSheets',
  'css.types.color.lab': 'CSS.supports("color:lab(0 0 0)")',
};

const PLACE = '<!-- Here `refuseOldBrowsers.ts` puts its script. -->';

/**
 * Has a page lead browsers that are older than the build's targets to the one that says so. The script stands in the page, since
 * one more file would hold up every start.
 *
 * @param address of that page
 */
export function refuseOldBrowsers(address: string): Plugin {
  const isFit = Object.values(PROBES).join('&&');
  // Without the stop, the application would start while the other page loads.
  const script = `if(!(${isFit})){window.stop&&stop();location.replace("${address}")}`;
  const hash = createHash('sha256').update(script).digest('base64');
  return {
    name: 'refuse-old-browsers',
    transformIndexHtml: (html) =>
      html.includes(PLACE)
        ? html
            .replace(PLACE, () => `<script>${script}</script>`)
            .replace("script-src 'self'", `$& 'sha256-${hash}'`)
        : html,
  };
}
