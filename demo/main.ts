/** Runs the demo web service by itself, until Ctrl-C. */
import { parseArgs } from 'node:util';
import { pages } from '../www/scripts/api-v2/head/pages';
import { type H264Trait, h264Traits } from './clips/h264Traits';
import { startOutages } from './outages';
import { recorders } from './site/recorders';
import { startOnFreePort } from './startOnFreePort';
import type { DemoOptions, RecorderName } from './steering';

/**
 * Object.keys gives plain strings, hence the cast. The order of the keys is that of "all" and of
 * the list in the help.
 */
const everyRecorder = Object.keys(recorders) as RecorderName[];

/**
 * Looked up with the whole text of the switch, so these words count only when they stand alone. In
 * "depot,none" the second part is read as the name of a recorder.
 */
const choices = new Map<string, RecorderName[]>([
  ['all', everyRecorder],
  ['none', []],
]);

/**
 * The recorders and traits come from their lists, so new ones appear by themselves. The defaults
 * and limits are written out here and in readSwitches, and have to be changed in both.
 */
const HELP = `npm run demo -- [switches]

  --recorders <names>  ${everyRecorder.join(',')}, "all" or "none"
                       only the depot unless told otherwise; a name followed by ":50" gives fifty of its kind
                       northGate, boathouse and fieldStation want a log-in: operator, "pä ss&1"
                       who changes them logs in as admin, "gate"; for oldMill it is "grindstone"
  --hanging <number>   so many further recorders accept every request and answer none
  --h264 <traits>      how the live H.264 of testRoom differs: ${h264Traits.join(',')}
  --streams            the cameras of testRoom send 1080p and, beside it, three smaller streams
  --broken-h264        nobody can decode the H.264 of the subscription channel, which versions before 9.6 have
  --sound <formats>    says that it streams sound in these forms, such as ogg,opus; it has raw,native,mp3
  --slow-mp3           sends live MP3 at 64 kbit/s and not a second ahead: browsers take some eight to begin
  --exports <formats>  offers exports in these forms, such as avi,eplayer; it has mp4,mov,ps_zip
  --slow-exports       takes as long as a real one to export: six minutes for each hour of a camera
  --service-login      the web service itself wants one: the same, or nightwatch, "low tide 4"
  --relay              can be reached through its relay alone, which slows down the video of the depot
  --https              speaks HTTPS, with a certificate that the browser has to be told to accept
  --to-https <status>  speaks HTTPS as well, to which it leads from plain HTTP by this status, 301 or 302
  --proxy <way>        a proxy wants a log-in of its own first: it "answers" with its page or "redirects" to it
  --speed <kilobytes>  carries only so many in a second, for all connections together
  --silent             takes every connection, and never says anything
  --version <version>  answers as a web service of this version does, such as 7.5.0.0
  --markup             ends every name in markup, which clients must show as it is
  --idle <seconds>     ends a session after so long without a request; 300 unless told otherwise
  --writing <seconds>  takes so long to write what cameras see, up to 120; 10 unless told otherwise
  --help

It also serves the browser client, at advanced.web, as "npm run build" has written it.
Who changes the configuration of the web service itself logs in as admin, "service".
PORT and HOST are read from the environment: 8081 and 127.0.0.1 unless told otherwise.`;

/** Reads one name, such as "depot", or several recorders of it, such as "campus:50". */
function readRecorders(text: string): RecorderName[] {
  // "campus:50" gives "campus" and "50", while plain "campus" leaves the count at 1. "campus:0" or
  // "campus:" doesn't match at all, so the name stays undefined and the error below is thrown.
  const [, name, count = 1] = text.match(/^(\w+)(?::([1-9]\d*))?$/) ?? [];
  // Finding the name in the list, instead of only checking it, gives it the type RecorderName
  // without a cast.
  const known = everyRecorder.find((recorder) => recorder === name);
  if (!known) throw new Error(`There is no recorder "${text}".`);
  return Array<RecorderName>(Number(count)).fill(known);
}

/** Gives what was typed, if it is one of the choices. */
function choose<Choice extends string | number>(text: string | undefined, ...choices: Choice[]) {
  // Compares as text but gives the choice itself, so "301" comes back as the number 301.
  const chosen = choices.find((choice) => `${choice}` === text);
  // Without the switch the text is undefined, which is no error: the option then stays undefined,
  // too.
  if (text !== undefined && !chosen) throw new Error(`"${text}" is neither ${choices.join(' nor ')}.`);
  return chosen;
}

/**
 * Gives undefined when help is wanted, and throws at the first value that can't be used. parseArgs
 * is strict unless told otherwise, so an unknown switch or a stray word throws as well.
 */
function readSwitches(): DemoOptions | undefined {
  const { values } = parseArgs({
    options: {
      recorders: { type: 'string', default: 'depot' },
      hanging: { type: 'string', default: '0' },
      h264: { type: 'string' },
      streams: { type: 'boolean', default: false },
      'broken-h264': { type: 'boolean', default: false },
      sound: { type: 'string' },
      'slow-mp3': { type: 'boolean', default: false },
      exports: { type: 'string' },
      'slow-exports': { type: 'boolean', default: false },
      'service-login': { type: 'boolean', default: false },
      relay: { type: 'boolean', default: false },
      https: { type: 'boolean', default: false },
      'to-https': { type: 'string' },
      proxy: { type: 'string' },
      speed: { type: 'string', default: '0' },
      silent: { type: 'boolean', default: false },
      version: { type: 'string' },
      markup: { type: 'boolean', default: false },
      idle: { type: 'string', default: '300' },
      writing: { type: 'string', default: '10' },
      help: { type: 'boolean', default: false },
    },
  });
  // Comes before the checks, so that --help works even beside a wrong value of another switch.
  if (values.help) return undefined;
  // Keeps the order typed, and repeats: "oldMill,campus:2" becomes oldMill, campus, campus.
  const names = choices.get(values.recorders) ?? values.recorders.split(',').flatMap(readRecorders);
  const traits = (values.h264?.split(',') ?? []) as H264Trait[];
  const strange = traits.find((trait) => !h264Traits.includes(trait));
  // Compared with undefined because an empty text splits into one empty name, which a test for
  // truth would let pass.
  if (strange !== undefined) throw new Error(`There is no trait "${strange}".`);
  // Number alone would take "" for 0 and let "-1" or "1.5" through, so the digits are checked
  // first.
  if (!/^\d+$/.test(values.hanging)) throw new Error(`"${values.hanging}" is no number of recorders.`);
  // Negated so that NaN is refused, too: "abc" is not above 0, but neither is it 0 or less.
  // Fractions pass, and "0.5" becomes 500 milliseconds below.
  if (!(Number(values.idle) > 0)) throw new Error(`"${values.idle}" is no number of seconds.`);
  if (!(Number(values.writing) >= 0 && Number(values.writing) <= 120))
    throw new Error(`"${values.writing}" is no number of seconds from 0 to 120.`);
  if (!/^\d+$/.test(values.speed)) throw new Error(`"${values.speed}" is no number of kilobytes.`);
  return {
    recorders: names,
    hangingRecorders: Number(values.hanging),
    h264: traits,
    hasFurtherStreams: values.streams,
    breaksH264: values['broken-h264'],
    audioFormats: values.sound?.split(','),
    hasSlowMp3: values['slow-mp3'],
    exportFormats: values.exports?.split(','),
    hasSlowExports: values['slow-exports'],
    serviceLogin: values['service-login'] ? 'qdm' : 'none',
    throughRelay: values.relay,
    protocol: values.https ? 'https' : 'http',
    road: {
      speed: Number(values.speed),
      isSilent: values.silent,
      leadsToHttps: choose(values['to-https'], 301, 302),
      proxy: choose(values.proxy, 'answers', 'redirects'),
    },
    version: values.version,
    hasMarkup: values.markup,
    sessionIdleTime: Number(values.idle) * 1000,
    writingTime: Number(values.writing) * 1000,
  };
}

async function main(): Promise<void> {
  // Throws before anything has been started, so a wrong switch leaves nothing to stop.
  const options = readSwitches();
  if (!options) {
    console.log(HELP);
    return;
  }
  // The port of the environment is a text, hence Number below; "0", which the test sets, becomes
  // 0. An unset HOST is handed on as undefined.
  const { HOST: host, PORT: port = 8081 } = process.env;
  const service = await startOnFreePort({ ...options, host, port: Number(port) });
  // The outages concern the depot's own cameras and devices, so they need it among the recorders.
  // One call is made even for "depot:3".
  if (options.recorders?.includes('depot')) startOutages(service);
  // The test takes the address from this line and appends a path to it directly, so it must stay
  // the first output, with the address followed by white space.
  console.log(`The demo web service runs at ${service.url}`);
  console.log(`The browser client, once "npm run build" has run: ${service.url}${pages.advanced}`);
  if (options.throughRelay)
    console.log('Add it by this address, that of its relay: panels of the depot get a mark.');
  console.log('Ctrl-C ends it.');
  // Nothing calls process.exit: the process ends with code 0 when the stopped service leaves
  // nothing to wait for. As each listener works once, a second Ctrl-C meets the default handling
  // and ends the process at once.
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void service.stop());
}

// Wrong switches and a failed start both end up here. Setting the exit code, instead of exiting,
// lets the message be written to its end.
main().catch((error: Error) => {
  console.error(`${error.message}\n\n${HELP}`);
  process.exitCode = 1;
});
