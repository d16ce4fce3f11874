import { resolve } from 'node:path';
import { once } from 'es-toolkit';
import { build, preview, type Rollup } from 'vite';

export type Application = {
  url: string;
  /** Where it lies, with the browser client beside it. */
  folder: string;
  /** The source files of which each script was made, by its address. */
  sources: ReadonlyMap<string, readonly string[]>;
  close(): Promise<void>;
};

const FOLDER = resolve('node_modules/.cache/benchApplication');
const OPTIONS = { logLevel: 'warn', build: { outDir: FOLDER } } as const;

/** All sections measure the same one. */
const buildApplication = once(() => build(OPTIONS) as Promise<Rollup.RollupOutput>);

/** Serves the application as it is shipped. */
export async function serveApplication(): Promise<Application> {
  const { output } = await buildApplication();
  const server = await preview({ ...OPTIONS, preview: { host: '127.0.0.1', port: 0 } });
  const url = server.resolvedUrls?.local[0] ?? '';
  const scripts = output.filter((file) => file.type === 'chunk');
  return {
    url,
    folder: FOLDER,
    sources: new Map(scripts.map(({ fileName, moduleIds }) => [url + fileName, moduleIds])),
    close: () => server.close(),
  };
}
