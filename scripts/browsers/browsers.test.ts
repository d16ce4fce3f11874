/*
 * Checks the browser data behind the build's targets against small samples. The first test ties
 * the probes to the targets; the others write a sample into a temporary folder, run a finder on
 * it, and compare line and name of each use found. What they expect rests on the published data
 * and on the targets, so a change of either can change the results.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import data, { type Identifier } from '@mdn/browser-compat-data' with { type: 'json' };
import { expect, onTestFinished, test } from 'vitest';
import { findLacking, findNew } from './features';
import { findYoung } from './findYoung';
import { findYoungStyles } from './findYoungStyles';
import { PROBES } from './refuseOldBrowsers';
import { TARGETS } from './targets';

test("the pages let in the build's targets, and no browser that is a version older", () => {
  const probes = Object.keys(PROBES).map((path) =>
    path.split('.').reduce((parent, name) => parent[name] as Identifier, data as unknown as Identifier),
  );
  // No target may lack a probe, since a page asks for all of them together and one miss turns the
  // browser away.
  expect(probes.flatMap(findLacking)).toEqual([]);
  const targets = Object.entries(TARGETS).map(([name, version]) => `${name} ${version}`);
  // Each target needs a probe that its version is the first to have, or the version before it
  // would pass too. Several probes may name the same target, hence the set.
  expect([...new Set(probes.flatMap(findNew))].sort()).toEqual(targets.sort());
});

test.each([
  { code: 'AbortSignal.any([]);', found: ['AbortSignal.any'] },
  { code: 'document.body.ariaLabel = "";', found: ['ARIAMixin.ariaLabel'] },
  { code: 'if (video.requestVideoFrameCallback) {}', found: ['HTMLVideoElement.requestVideoFrameCallback'] },
  { code: 'new VideoDecoder(init).close();', found: ['VideoDecoder'] },
  { code: 'navigator.userActivation?.isActive;', found: [] },
  { code: 'Promise.any([]); [1].toSorted(); ({ any: 1 }).any;', found: [] },
])('of "$code" the build\'s targets lack $found', ({ code, found }) => {
  const project = mkdtempSync(join(tmpdir(), 'young-'));
  onTestFinished(() => rmSync(project, { recursive: true }));
  const configuration = join(project, 'tsconfig.json');
  writeFileSync(configuration, '{ "compilerOptions": { "lib": ["ES2023", "DOM"], "types": [] } }');
  const declared = 'declare const video: HTMLVideoElement, init: VideoDecoderInit;\n';
  writeFileSync(join(project, 'code.ts'), `${declared}${code}\n`);
  // The project also holds the library's declarations, which the filter keeps out.
  const young = findYoung([configuration], (file) => file.endsWith('code.ts'));
  expect(young.map(({ feature, line }) => `${line} ${feature}`)).toEqual(found.map((name) => `2 ${name}`));
});

test.each([
  { rule: '.row:has(> .tick),\n.bad {', found: ['2 :has'] },
  { rule: 'input::checkmark {', found: ['2 ::checkmark'] },
  { rule: '.line {\n  grid-template-columns: subgrid;\n}', found: ['3 grid-template-columns: subgrid'] },
  {
    rule: '.line { color: var(--subgrid); text-wrap: balance }',
    found: ['2 text-wrap', '2 text-wrap: balance'],
  },
  { rule: 'a:hover::before { color:red; }', found: [] },
])('a style sheet with "$rule" has no meaning for some target in $found', ({ rule, found }) => {
  const folder = mkdtempSync(join(tmpdir(), 'young-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, 'sheet.css');
  writeFileSync(file, `/* :has() {\n*/${rule} }`);
  expect(findYoungStyles(file).map(({ feature, line }) => `${line} ${feature}`)).toEqual(found);
});
