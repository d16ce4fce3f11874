/*
 * Holds what is known of one camera and builds the addresses of its pictures. `set` accepts either
 * an entry or the plain values, brings both into the same tuple, and derives the id and the kind
 * of server from it. `pull` relies on these, so `set` has to come first: until then the id is -1.
 */
import { pairs } from './requests';
import { idOf, isServer, type ServerOrId } from './Server';

type Osd = { position: string; name: boolean; time: boolean; date: boolean; timezone: boolean };

export type CameraEntry = {
  i?: number;
  d?: number;
  p?: number;
  ctx?: number;
  name?: string;
  /** 0: has video, 1: has none, anything else: disabled. */
  state?: number;
  ptz?: boolean | number;
  OSD?: Osd;
};

/**
 * `set` unpacks this by position and `readEntry` builds it so. The first four are all numbers, so
 * the compiler would not notice if two of them changed places.
 */
type Values = [
  i: number,
  d: number,
  p: number,
  ctx: number,
  name: string,
  server: ServerOrId | false,
  ptz: boolean,
  disabled: boolean,
  video: boolean,
];

/** What `sType` tells of a camera's server. */
const serverTypes = { unset: 0, record: 1, id: 2 } as const;

/** A camera of a recorder. */
export class Camera {
  p = -1;
  d = -1;
  i = -1;
  ctx = -1;
  id = -1;
  name = 'Undefined';
  server: ServerOrId | false = '-1';
  sType: number = serverTypes.unset;
  ptz = false;
  disabled = false;
  video = false;
  OSD: Osd = { position: 'none', name: false, time: false, date: false, timezone: false };

  set(entry: CameraEntry, server?: ServerOrId): void;
  set(...values: Values): void;
  set(...given: [entry: CameraEntry, server?: ServerOrId] | Values): void {
    const values = isEntry(given) ? readEntry(...given) : given;
    [this.i, this.d, this.p, this.ctx, this.name, this.server, this.ptz, this.disabled, this.video] = values;
    // With `i` 3, `d` 2 and the others 0 this is 2 * 256 + 3 = 515. Bit operations give signed
    // 32-bit numbers, so a `ctx` from 8 to 15 makes the id negative.
    this.id = (this.ctx << 28) | this.p | (this.d << 8) | this.i;
    this.sType = isServer(this.server) ? serverTypes.record : serverTypes.id;
    // An entry without `OSD` leaves the former one in place, as do plain values.
    if (isEntry(given) && given[0].OSD) this.giveOSD(given[0].OSD);
  }

  giveOSD({ position, name, time, date, timezone }: Osd): void {
    this.OSD = { position, name, time, date, timezone };
  }

  /**
   * The address of the next frame.
   *
   * @param quality from 1 to 10
   * @param searchId gives a recorded frame, the one at which that search stands; -1 is no search
   */
  pull(
    width: number,
    height: number,
    quality: number,
    searchId?: string | number,
    streamId?: string,
  ): string {
    // Made once, then shared by all cameras for calls that name no stream.
    kzweb.defStreamId ??= kzweb.genRand();
    const query = pairs({
      search_id: Number(searchId) < 0 ? undefined : searchId,
      s: idOf(this.server || ''),
      camera: this.id,
      w: width,
      h: height,
      q: quality,
      stream: streamId ?? kzweb.defStreamId,
    });
    return `${kzweb.subdir}${kzweb.pullURL}?${query};${Date.now()}`; // no cache may answer
  }

  isCamera(): boolean {
    return true;
  }
}

/**
 * Plain values begin with a number, so the first argument is enough to tell the two forms apart.
 */
const isEntry = (
  given: [entry: CameraEntry, server?: ServerOrId] | Values,
): given is [entry: CameraEntry, server?: ServerOrId] => typeof given[0] === 'object';

function readEntry(entry: CameraEntry, server: ServerOrId | false = false): Values {
  const { i = 0, d = 0, p = 0, ctx = 0, name = '', state } = entry;
  // State 1 leaves a camera enabled without video, and it may still have `ptz`. A missing state
  // counts as disabled, which also turns `ptz` off.
  const isEnabled = state === 0 || state === 1;
  return [i, d, p, ctx, name, server, isEnabled && Boolean(entry.ptz), !isEnabled, state === 0];
}
