import axe, { type Result } from 'axe-core';
import { waitForRest } from '../engines/insidePage.js';

/** One of Playwright's, or an `EnginePage`. */
type AnyPage = { evaluate<Value>(expression: string): Promise<Value> };

const OPTIONS = {
  resultTypes: ['violations'],
  preload: false, // the rules that fetch style sheets and media find nothing that counts here
  rules: {
    'meta-viewport': { enabled: false }, // two fingers zoom the video, not the page
    'document-title': { enabled: false }, // the title is empty until a page with a tool bar names it
  },
};

/** A row that is dimmed is as faint as anything disabled, but takes taps, and so doesn't count as disabled. */
const RULES = [{ id: 'color-contrast', selector: ':not([data-dimmed] *)' }];

/** Runs `axe-core` on what the page shows once it has come to rest, and fails on a serious or critical finding. */
export async function checkAccessibility(page: AnyPage): Promise<void> {
  if (!(await page.evaluate('"axe" in window'))) {
    await page.evaluate(`(() => { ${axe.source} })()`);
    await page.evaluate(`axe.configure(${JSON.stringify({ rules: RULES })})`);
  }
  await page.evaluate(`(${waitForRest})()`); // what fades in has too little contrast
  const violations = await page.evaluate<Result[]>(
    `axe.run(${JSON.stringify(OPTIONS)}).then(({ violations }) => violations)`,
  );
  const findings = violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) => nodes.map(({ html, failureSummary }) => `${id}: ${html}\n${failureSummary}`));
  if (findings.length > 0) throw new Error(`The page is not accessible.\n${findings.join('\n')}`);
}
