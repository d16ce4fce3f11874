import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { expect, test } from 'vitest';

/** Everything of the project's own, also folders, with "/" between names on every system. */
const files = readdirSync('.', { withFileTypes: true })
  .filter(({ name }) => !['node_modules', 'dist', '.git'].includes(name))
  .flatMap((entry) => [
    entry.name,
    ...(entry.isDirectory()
      ? readdirSync(entry.name, { recursive: true, encoding: 'utf8' }).map((file) => join(entry.name, file))
      : []),
  ])
  .map((file) => `/${file.replaceAll('\\', '/')}`);

const read = (file: string) => readFileSync(file, 'utf8').replace(/^```.*?^```/gms, '');

/** The names by which links lead to the headings of a document. */
const anchorsOf = (file: string) =>
  Array.from(read(file).matchAll(/^#+ (.*)$/gm), ([, heading = '']) =>
    heading
      .toLowerCase()
      .replace(/[^\w\- ]/g, '')
      .replaceAll(' ', '-'),
  );

const documents = files.filter((file) => file.endsWith('.md')).map((file) => file.slice(1));

test.each(documents)('%s names and links to nothing that is gone', (document) => {
  const text = read(document);
  const brokenLinks = Array.from(text.matchAll(/\]\((?!\w+:)([^)#]*)#?([^)]*)\)/g)).filter(
    ([, path = '', anchor = '']) => {
      const target = path ? join(dirname(document), path) : document;
      return !existsSync(target) || (anchor && !anchorsOf(target).includes(anchor));
    },
  );
  // What begins with "/" is an address, and what is built isn't there yet.
  const lostFiles = Array.from(
    text.matchAll(/`(?!dist\/)([\w.][\w./-]*?)(?:\.(?:tsx?|css|html|json|md)|\/)`/g),
  ).filter(([name]) => !files.some((file) => file.endsWith(`/${name.replace(/^`|\/?`$/g, '')}`)));

  expect([...brokenLinks, ...lostFiles].map(([broken]) => broken)).toEqual([]);
});
