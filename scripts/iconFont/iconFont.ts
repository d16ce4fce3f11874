import { randomUUID } from 'node:crypto';
import { mkdir, readdir, readFile, rename, stat, writeFile } from 'node:fs/promises';
import { join, resolve, sep } from 'node:path';
import type { Plugin } from 'vite';
import { glyphs } from '../../packages/icons/index.ts';
import { checkDrawings } from './checkDrawings.ts';
import { makeFontFiles } from './makeFontFiles.ts';

/** One drawing for each glyph, named after it. */
const DRAWINGS = resolve('www/icons');
const FONTS = resolve('www/fonts');
/** Whatever decides what the font looks like. */
const SOURCES = [DRAWINGS, resolve('scripts/iconFont'), resolve('packages/icons')];

/** Makes the icon font out of its drawings before anything is built or served, and again when a drawing changes. */
export function iconFont(): Plugin {
  return {
    name: 'icon-font',
    configResolved: updateFont,
    async watchChange(file) {
      if (!resolve(file).startsWith(DRAWINGS + sep)) return;
      await updateFont().catch((reason: Error) => this.warn(reason.message)); // someone is still drawing
    },
  };
}

async function updateFont(): Promise<void> {
  const drawn = (await readdir(DRAWINGS)).map((file) => file.replace(/\.svg$/, ''));
  checkDrawings(Object.keys(glyphs), drawn);
  if (await isUpToDate()) return;

  const files = await makeFontFiles(
    await Promise.all(
      Object.entries(glyphs).map(async ([name, codePoint]) => {
        return { name, codePoint, svg: await readFile(join(DRAWINGS, `${name}.svg`), 'utf8') };
      }),
    ),
  );
  await mkdir(FONTS, { recursive: true });
  for (const [extension, content] of Object.entries(files)) {
    const file = join(FONTS, `base-icons.${extension}`);
    // Tests and servers may run side by side: none of them may read half a font.
    const unfinished = `${file}.${randomUUID()}`;
    await writeFile(unfinished, content);
    await rename(unfinished, file);
  }
}

async function isUpToDate(): Promise<boolean> {
  const font = await stat(join(FONTS, 'base-icons.woff2')).catch(() => undefined); // the last one written
  if (!font) return false;
  const files = await Promise.all(
    SOURCES.map(async (folder) => [folder, ...(await readdir(folder)).map((file) => join(folder, file))]),
  );
  const sources = await Promise.all(files.flat().map((file) => stat(file)));
  return sources.every(({ mtimeMs }) => mtimeMs < font.mtimeMs);
}
