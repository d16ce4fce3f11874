/** Opens a page in WebKit or Firefox, does what the arguments say, in their order, and prints the page's errors. */
import { writeFile } from 'node:fs/promises';
import { parseArgs } from 'node:util';
import { fail } from '../../../scripts/install.mjs';
import { EnginePage, isEngine, type Target } from './EnginePage';

const USAGE = `npm run look -- <address> [--engine webkit|firefox] [--size 390x844] <steps>

The steps are taken in their order. A target is the whole text or label of an element, or css:<selector>.
  --wait <target>          waits until it is seen
  --click <target>
  --type <target>=<text>
  --evaluate <expression>  prints its value; a promise is waited for
  --screenshot <file.png>`;

/**
 * "css:.tile b" becomes the selector ".tile b", while "Front Door" stays whole as a name.
 */
const toTarget = (text: string): Target =>
  text.startsWith('css:') ? { selector: text.slice(4) } : { name: text };

/**
 * The keys are option names as well: `parseArgs` below takes its options for the steps from them,
 * so that a new step needs an entry here and a line in `USAGE`.
 */
const STEPS: Record<string, (page: EnginePage, value: string) => Promise<void>> = {
  wait: (page, target) => page.waitFor(toTarget(target)),
  click: (page, target) => page.click(toTarget(target)),
  // "css:[name=q]=a=b" gives the target "css:[name=q]" and the text "a=b". Without an equals sign,
  // the whole value is the target and the text is empty.
  type(page, value) {
    // An equals sign between square brackets belongs to the selector.
    const [, target = '', text = ''] = /^((?:\[.*?\]|[^=])*)=?(.*)$/s.exec(value) ?? [];
    return page.type(toTarget(target), text);
  },
  evaluate: async (page, expression) => console.log(JSON.stringify(await page.evaluate(expression))),
  screenshot: async (page, file) => writeFile(file, await page.screenshot()),
};

/**
 * `values` keeps just the last value of a repeated option and not the order, so the steps are read
 * from `tokens`.
 */
const { values, positionals, tokens } = parseArgs({
  allowPositionals: true,
  tokens: true,
  options: {
    engine: { type: 'string', default: 'webkit' },
    size: { type: 'string', default: '390x844' },
    help: { type: 'boolean' },
    ...Object.fromEntries(Object.keys(STEPS).map((name) => [name, { type: 'string' } as const])),
  },
});
const [address] = positionals;
const [width, height] = values.size.split('x').map(Number);

// A size such as "390" leaves the height undefined, and "axb" gives NaN; both lead to the usage.
if (address && width && height && isEngine(values.engine)) {
  await EnginePage.use(values.engine, { width, height }, async (page) => {
    try {
      await page.goto(address);
      // `--engine` and `--size` are among the tokens too, and are passed over because `STEPS` has
      // no entry for them.
      for (const token of tokens)
        if (token.kind === 'option') await STEPS[token.name]?.(page, token.value ?? '');
    } finally {
      // In `finally`, so that the errors are printed when a step has failed, too.
      for (const error of await page.listErrors()) console.error(error);
    }
  });
} else if (values.help) console.log(USAGE);
else fail(USAGE);
