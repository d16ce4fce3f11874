/** Refuses every function, selector and property that one of the build's targets lacks. `npm test` runs this with the other checks. */
import { readdirSync } from 'node:fs';
import { join, relative } from 'node:path';
import { findYoung, type Young } from './findYoung';
import { findYoungStyles } from './findYoungStyles';

/** What the code asks for in a way that `findYoung` doesn't see, or does as well without: where, and the names' beginnings. */
const ALLOWED: Readonly<Record<string, readonly string[]>> = {
  'packages/files/saveFiles.ts': ['Navigator.share'], // used on iPhones alone, where its lack is a failure like others
  'packages/renderer/engines/h264/': ['VideoDecoder', 'VideoFrame', 'EncodedVideoChunk'],
  'packages/renderer/engines/video/videoElement.ts': ['HTMLVideoElement.'],
  'packages/renderer/screen/Screen.ts': ['VideoFrame'],
  // Properties that only add comfort, or for which the build writes the older name as well.
  'www/': [
    '-webkit-',
    'backdrop-filter',
    'contain-intrinsic-',
    'content-visibility',
    'cursor',
    'forced-color-adjust',
    'hyphens',
    'overflow-clip-margin',
    'scrollbar-',
    'text-wrap',
    'user-select',
  ],
  'www/css/advanced/basics.css': [':has', ':user-invalid'], // inside of `@supports` or `:is()`, which leave them out
  'www/css/advanced/pages/pageSystemCameraSettings.css': ['::picker', '::checkmark', 'appearance'], // inside of `@supports`
  'www/css/advanced/steering.css': [':has'], // inside of `:is()`; there, the pins of a map keep their own cursor
  'www/css/advanced/triggers.css': [':has'], // in a small window, the mark of a held trigger moves with the bar there
  'www/scripts/advanced/': ['ARIAMixin.'], // `reflectAria.ts` stands in for them
  'www/scripts/advanced/kit/table/placeInOrder.ts': ['ParentNode.moveBefore'],
  'www/scripts/advanced/panels/map/MapItem.ts': ['CanvasImageSmoothing.imageSmoothingQuality'],
  'www/scripts/advanced/panels/video/SocketH264Item.ts': ['VideoDecoder'],
  'www/scripts/ovra.app.bundle/common/texts.module.css': ['text-align: match-parent'], // beside its older name
  'www/scripts/ovra.app.bundle/libs/audio/followMicrophone.ts': ['Navigator.permissions'],
  'www/scripts/ovra.app.bundle/panels/placeholders/PanelIcons.module.css': ['align-content: safe'],
};

const isAllowed = ({ file, feature }: Young) =>
  Object.entries(ALLOWED).some(
    ([place, names]) => file.startsWith(place) && names.some((name) => feature.startsWith(name)),
  );

/** As the lists above name it, on every system. */
const placeOf = (file: string) => relative('', file).replaceAll('\\', '/');

const styleSheets = readdirSync('www', { recursive: true, encoding: 'utf8' })
  .filter((file) => file.endsWith('.css'))
  .map((file) => placeOf(join('www', file)));

const functions = findYoung(
  ['tsconfig.json', 'tsconfig.advanced.json', 'tsconfig.embedding.json'],
  (file) =>
    /^(www\/scripts|packages)\//.test(placeOf(file)) && !/\.test\.|\.d\.ts$|\/testing\//.test(placeOf(file)),
).map((use) => ({ ...use, file: placeOf(use.file) }));
const young = [...functions, ...styleSheets.flatMap(findYoungStyles)].filter((use) => !isAllowed(use));

for (const { file, line, feature, lacking } of young) {
  console.error(`${file}:${line}: ${feature} is missing in ${lacking.join(', ')}.`);
}
if (young.length > 0) {
  console.error('Do without, or ask for it first, as in `navigator.userActivation?.isActive`.');
  process.exitCode = 1;
}
