import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build, preview, type Rollup } from 'vite';

export type Application = {
  url: string;
  /** Where it lies, with the browser client beside it. */
  folder: string;
  /** The source files of which each script was made, by its address. */
  sources: ReadonlyMap<string, readonly string[]>;
  close(): Promise<void>;
};

/** Builds the application into a folder of its own, and serves that. */
export async function serveApplication(): Promise<Application> {
  const outDir = await mkdtemp(join(tmpdir(), 'bench-'));
  const options = { logLevel: 'warn', build: { outDir } } as const;
  const { output } = (await build(options)) as Rollup.RollupOutput;
  const server = await preview({ ...options, preview: { host: '127.0.0.1', port: 0 } });
  const url = server.resolvedUrls?.local[0] ?? '';
  const scripts = output.filter((file) => file.type === 'chunk');
  return {
    url,
    folder: outDir,
    sources: new Map(scripts.map(({ fileName, moduleIds }) => [url + fileName, moduleIds])),
    async close() {
      await server.close();
      await rm(outDir, { recursive: true });
    },
  };
}
