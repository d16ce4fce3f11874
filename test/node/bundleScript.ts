import { resolve } from 'node:path';
import { build, type Rollup } from 'vite';

/** A file with all that it imports, as a script that runs before a page's own. */
export async function bundleScript(file: string): Promise<string> {
  const lib = { entry: resolve(file), formats: ['iife' as const], name: 'inside' };
  const options = { configFile: false, logLevel: 'warn', build: { lib, write: false } } as const;
  const [bundle] = (await build(options)) as Rollup.RollupOutput[];
  const chunk = bundle?.output[0];
  if (!chunk) throw new Error(`${file} could not be bundled.`);
  return chunk.code;
}
