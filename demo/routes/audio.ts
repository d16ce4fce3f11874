/*
 * Serves the microphones and speakers of a recorder. GET gives the formats, the list of devices or
 * the sound of one, depending on which parameters are there; POST plays what somebody says. For
 * sound, `sendSound` picks the device and an encoder, and then streams either live pieces or
 * recorded frames through it. `streamOf` writes the head before the first of them.
 */
import type { ServerResponse } from 'node:http';
import { Readable } from 'node:stream';
import { omit } from 'es-toolkit';
import {
  audioDeviceNativeFormatTypes,
  audioInputStreamFormatTypes,
} from '../../www/scripts/api-v2/head/mediaTypes';
import { findDevice } from '../findInputs';
import { byMethod, type DemoReply, type DemoRequest, type RouteTable, succeed, withoutEmpty } from '../http';
import { notPermitted, Refusal } from '../Refusal';
import { readWholeNumber } from '../readWholeNumber';
import { mayLive } from '../rights';
import type { Site } from '../Site';
import type { AudioDevice } from '../site/records';
import { type BitRate, createMp3Writer } from '../sound/encodeMp3';
import { listen } from '../sound/listen';
import { toMuLaw } from '../sound/muLaw';
import { playedSound, recordedSound } from '../sound/recordedSound';
import { type Visitor, visibleAudio, visitorOf } from '../visitors';

const { raw, native, mp3 } = audioInputStreamFormatTypes;

/**
 * Milliseconds of sound that a browser gets at once as MP3: it would otherwise wait for them before it begins. Live, they
 * are what was heard just before.
 */
const LEAD = 1000;

/** The microphones and speakers of a recorder: their list, their sound, and talking to them. */
export const audioRoutes = (site: Site): RouteTable => ({
  audio: byMethod({
    GET: (request) => {
      // Without a session, only the formats are told, which don't depend on a visitor.
      if (!request.data.has('s')) return succeed({ formats: site.audioFormats });
      const visitor = visitorOf(site, request);
      if (request.data.has('a')) return sendSound(site, visitor, request.data);
      return succeed(withoutEmpty({ audio: visibleAudio(visitor).map(describeDevice) }));
    },
    POST: (request) => talk(site, request),
  }),
});

/**
 * Leaves out what only the demo itself needs, and gives the id as text.
 */
const describeDevice = (device: AudioDevice) => ({
  ...omit(device, ['stretches', 'testSound', 'gaps']),
  id: `${device.id}`,
});

/** A search as the session asks for recorded sound, which ends. Live sound goes on until the listener leaves. */
async function sendSound(site: Site, visitor: Visitor, data: URLSearchParams): Promise<DemoReply> {
  // Only devices that the visitor may see are searched, so others can't be listened to by their
  // number.
  const device = findDevice(visibleAudio(visitor), data.get('a'));
  if (!device.enabled || !device.input) throw new Refusal('Nothing to hear', 404);
  const type = data.get('type') ?? raw;
  const search = site.sessions.use(visitor.s)?.search;
  // Slowness concerns live sound alone; a search gets the highest bit rate and its lead in any
  // case.
  const isSlow = site.hasSlowMp3 && !search;
  // The encoder is made before the reply begins, so a type that can't be had is still refused with
  // a status of its own.
  const encode = await encoderOf(device, type, isSlow ? 'usual' : 'most');
  if (!search) {
    return streamOf(type, (response) => {
      const way = site.listeners.add(response);
      const lead = type === mp3 && !isSlow ? LEAD : 0;
      // With a lead, sound begins 1000 ms in the past; without one, it begins now.
      const from = Date.now() - lead;
      const heard = { device, sampleRate: device.frequency, clock: () => site.listeners.clock, from, lead };
      const stop = listen(heard, (piece) => way.write(encode(site.speakers.repeat(device, piece))));
      // The session gets a way to cut the sound when it ends. Once the response closes, by
      // whichever side, listening stops and the session lets go of it.
      const letGo = site.sessions.keep(visitor.s, () => response.destroy());
      response.once('close', stop).once('close', letGo);
    });
  }
  // A missing frame becomes undefined, which differs from frame 0. Both limits count for raw and
  // native sound; MP3 plays the search without them.
  const [first, last] = [data.get('startFrame'), data.get('endFrame')].map((frame) =>
    frame === null ? undefined : readWholeNumber(frame),
  );
  return streamOf(type, (response) => {
    const frames =
      type === mp3
        ? playedSound(device, visitor.recorder, search, LEAD)
        : recordedSound(device, visitor.recorder, search.span, first, last);
    // `pipe` doesn't end its source when the target closes. Without `destroy`, the frames would
    // stay half read after the listener has left.
    const sound = Readable.from(frames).map(encode);
    sound.pipe(site.listeners.add(response)).once('close', () => sound.destroy());
  });
}

const streamOf = (type: string, feed: (response: ServerResponse) => void): DemoReply => ({
  stream: (response) => {
    const mediaType = type === mp3 ? 'audio/mpeg' : 'application/octet-stream';
    response.writeHead(200, { 'Content-Type': mediaType, 'Cache-Control': 'no-store' });
    feed(response);
  },
});

async function encoderOf(
  { format, frequency }: AudioDevice,
  type: string,
  bitRate: BitRate,
): Promise<(samples: Buffer) => Buffer> {
  if (type === raw) return (samples) => samples;
  // Only PCM devices have their native sound turned into mu-law. With another format, `native`
  // falls through to the refusal below.
  if (type === native && format === audioDeviceNativeFormatTypes.pcm) return toMuLaw;
  if (type === mp3) return createMp3Writer(frequency, bitRate);
  throw new Refusal(`There is no ${type} sound to be had here`, 400);
}

function talk(site: Site, request: DemoRequest): DemoReply {
  const { data, body } = request;
  const visitor = visitorOf(site, request);
  if (!mayLive(visitor.group, 'twoWayAudio')) throw notPermitted();
  // The device must be visible to the visitor, and the group must have the right to talk as well.
  const { id, enabled, output } = findDevice(visibleAudio(visitor), data.get('a'));
  if (!enabled || !output) throw new Refusal('Nothing to talk to');
  // Talking takes `native` where no type is given, while listening takes `raw`.
  const type = data.get('type') ?? native;
  // A raw sample has two bytes, so 1601 bytes would end in the middle of one.
  if (type === raw && body.length % 2 !== 0) throw new Refusal('Half a sample');
  // Whoever has given up what they said doesn't want it to be heard late.
  if (!request.incoming.socket.destroyed) site.speakers.play(id, type, body);
  return succeed();
}
