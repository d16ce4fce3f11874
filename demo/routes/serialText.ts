import { toUtcText } from '../dates';
import { type RouteTable, succeed } from '../http';
import { Refusal } from '../Refusal';
import { hasSerial } from '../rights';
import type { Site } from '../Site';
import type { SerialAddress, SerialPort, SerialProfile, SerialText } from '../site/connectedDevices';
import type { Recorder, UserGroup } from '../site/records';
import { visitorOf } from '../visitors';

/** Milliseconds of earlier text that a new reader gets, so that there is something to read. */
const FIRST_LOOK = 30_000;

/** The text that serial devices send, live and recorded, and how a profile treats it. */
export const serialTextRoutes = (site: Site): RouteTable => {
  /** Up to when each reader of a device has its text. */
  const readUntil = new Map<string, number>();
  /** The searches whose first half of a device's text is told. */
  const halfTold = new Set<string>();
  let streams = 0;

  const partOf =
    (part: 'keywords' | 'masks' | 'replacements' | 'rules') => (request: Parameters<typeof visitorOf>[1]) => {
      const { profiles } = visitorOf(site, request).recorder.serial;
      const profile = profiles.find(({ id }) => `${id}` === request.data.get('profile'));
      if (!profile) throw new Refusal('Unknown profile');
      return succeed({ [part]: profile[part] ?? [] });
    };

  return {
    serialData: (request) => {
      const { recorder, group } = visitorOf(site, request);
      const device = findSerial(recorder, group, request.data.get('serial'));
      const stream = request.data.get('stream') || `${++streams}`;
      const reader = [recorder.id, device.id, stream].join(' ');
      const now = Date.now();
      const texts = textsOf(device, recorder, 'live', readUntil.get(reader) ?? now - FIRST_LOOK, now);
      readUntil.set(reader, now);
      return succeed({ stream, data: texts.flatMap(({ lines }) => lines) });
    },

    // A recorder needs a while to find all of it, so it comes in two halves.
    serialStoredData: ({ data }) => {
      const session = site.sessions.use(data.get('s') ?? '');
      if (!session?.search) throw new Refusal('Unknown search', 403);
      const { search, recorder, group } = session;
      const device = findSerial(recorder, group, data.get('serial'));
      const { start, end } = search.span;
      const texts = textsOf(device, recorder, 'search', start, end);
      const asked = `${session.id} ${device.id}`;
      const isSecond = halfTold.has(asked);
      halfTold.add(asked);
      const middle = Math.ceil(texts.length / 2);
      const stored = isSecond ? texts.slice(middle) : texts.slice(0, middle);
      return succeed({
        complete: isSecond,
        stored: stored.map(({ time, lines }) => ({
          data: lines.join(device.lineEnding),
          start: toUtcText(time),
          end: toUtcText(time + 1000),
        })),
      });
    },

    serialProfileKeywords: partOf('keywords'),
    serialProfileLineMasks: partOf('masks'),
    serialProfileReplacements: partOf('replacements'),
    serialProfileRules: partOf('rules'),
  };
};

function findSerial(
  { serial }: Recorder,
  group: UserGroup,
  named: string | null,
): SerialPort | SerialAddress {
  const device = [...serial.uart, ...serial.ip].find(({ id }) => `${id}` === named && hasSerial(group, id));
  if (!device) throw new Refusal('Unknown serial device');
  return device;
}

/** What a device has sent within a span, as its profile has it shown. */
function textsOf(
  { textBetween, profile: id }: SerialPort | SerialAddress,
  { serial }: Recorder,
  use: 'live' | 'search',
  from: number,
  to: number,
): SerialText[] {
  const profile = serial.profiles.find((listed) => listed.id === id);
  const texts = textBetween?.(from, to) ?? [];
  return texts.map(({ time, lines }) => ({ time, lines: profile ? treat(lines, profile, use) : lines }));
}

function treat(
  lines: readonly string[],
  { masks = [], replacements = [] }: SerialProfile,
  use: 'live' | 'search',
): string[] {
  return lines
    .filter((line) => !masks.some((mask) => mask[use] && line.includes(mask.match)))
    .map((line) =>
      replacements.reduce((text, one) => (one[use] ? text.replaceAll(one.match, one.replace) : text), line),
    );
}
