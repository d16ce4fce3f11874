import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Plugin } from 'vite';
import { LicensesManifest as credentials } from '../../packages/credentials/LicensesManifest.ts';
import { LicensesManifest as localization } from '../../packages/localization/LicensesManifest.ts';
import { LicensesManifest as logger } from '../../packages/logger/LicensesManifest.ts';
import { LicensesManifest as renderer } from '../../packages/renderer/LicensesManifest.ts';
import { collectLicenses, type Licenses, type Manifest } from './collectLicenses.ts';

const INDEX = 'licenses/index.json';

/** What our own packages say of the libraries that they use. */
const MANIFESTS: readonly Manifest[] = [renderer, localization, logger, credentials];

/**
 * Writes the licences of all bundled libraries beside the application, and their list.
 *
 * @param libraries what `noteLibraries` has noted
 */
export function writeLicenses(libraries: ReadonlySet<string>, manifests = MANIFESTS): Plugin {
  return {
    name: 'write-licenses',
    apply: 'build',
    writeBundle: {
      order: 'post', // after the builds that others begin there
      sequential: true,
      async handler({ dir }) {
        if (!dir) return;
        const files = listFiles(await collectLicenses(libraries, manifests));
        await mkdir(join(dir, 'licenses'), { recursive: true });
        await Promise.all([...files].map(([path, text]) => writeFile(join(dir, path), text)));
      },
    },
  };
}

/** Answers the same addresses while nothing is bundled: with all that is installed, but for the tools. */
export function serveLicenses(): Plugin {
  return {
    name: 'serve-licenses',
    apply: 'serve',
    configureServer({ middlewares }) {
      middlewares.use(async ({ url = '' }, response, next) => {
        const [, path] = url.match(/^\/(licenses\/[^/?]+)/) ?? [];
        if (!path) return next();
        try {
          const licenses = await collectLicenses(await listInstalled(), MANIFESTS);
          const text = listFiles(licenses).get(path);
          response.statusCode = text === undefined ? 404 : 200;
          response.setHeader(
            'Content-Type',
            `${path === INDEX ? 'application/json' : 'text/plain'};charset=utf-8`,
          );
          response.end(text);
        } catch (reason) {
          next(reason);
        }
      });
    },
  };
}

const listFiles = ({ entries, texts }: Licenses): ReadonlyMap<string, string> =>
  new Map([...texts, [INDEX, JSON.stringify(entries)]]);

type Lock = { packages: Record<string, { dev?: boolean; link?: boolean }> };

async function listInstalled(): Promise<string[]> {
  const { packages }: Lock = JSON.parse(await readFile('package-lock.json', 'utf8'));
  return Object.entries(packages)
    .filter(([folder, { dev, link }]) => folder.includes('node_modules/') && !dev && !link)
    .map(([folder]) => folder);
}
