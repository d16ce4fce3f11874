import { joinSpans, type Spanning, Stretches } from '@brinmoor/recordings';
import { maxBy, minBy, uniqBy } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { AudioDevice } from '../../types/AudioDevice';
import { type Camera, getListedKey, recorderCameraOf } from '../../types/Camera';
import { CameraSourceTypes } from '../../types/CameraSourceTypes';
import { isCamera, type SearchItem } from '../../types/SearchItem';
import { ArchiveBlobTier, type ArchiveMetadata } from './ArchiveMetadata';
import { CloudArchiveUtils } from './CloudArchiveUtils';
import { Coverage, type Finding, type Inquiry, inquire, weightiest } from './Coverage';
import { EventIndex } from './EventIndex';

/** Why something was recorded. The list of events can be sorted by it. */
export const MetadataTypes = { alarm: 1, motion: 2, freeRun: 3 } as const;
export type MetadataType = (typeof MetadataTypes)[keyof typeof MetadataTypes];

export const MetadataItemType = { video: 'video', audio: 'audio' } as const;
type ItemType = (typeof MetadataItemType)[keyof typeof MetadataItemType];

/** The texts of the web service, and nearly those of the cloud. */
const KZWEB2MetadataFlagsToMetadataTypes: ReadonlyMap<string, MetadataType> = new Map(
  Object.entries(MetadataTypes),
);

/** One stretch that was recorded. Its dates are instants; don't change them in place. */
export type MetadataEvent = {
  /** Whose recording it is: the searched item, or its copy in the cloud. */
  readonly source: SearchItem;
  readonly start: Date;
  readonly end: Date;
  readonly types: readonly MetadataType[];
  /** The weightiest of them. */
  readonly activeFlag?: MetadataType;
  /** The clip of the cloud archive; recorders have none. */
  readonly svClipId?: string | null;
  /** Whether it can be played. Of sound this is not said. */
  readonly isAvailable?: boolean;
};

/** What a search has found of one camera, with its copies in the cloud, or of one microphone. */
export class MetadataItem {
  /** Whatever can be played or heard. */
  readonly playable: EventIndex<MetadataEvent>;
  /** All of it, also what lies in cold storage. */
  readonly all: EventIndex<MetadataEvent>;
  #drawn: Record<'freeRun' | 'activity', Stretches> | undefined;

  /** @param events those of the source, then those of its copies; they may overlap */
  constructor(
    readonly source: SearchItem,
    readonly type: ItemType,
    readonly events: readonly MetadataEvent[] = [],
  ) {
    this.all = new EventIndex(events);
    const playable = type === MetadataItemType.video ? this.playableEvents() : events;
    this.playable = playable.length === events.length ? this.all : new EventIndex(playable);
  }

  playableEvents(): readonly MetadataEvent[] {
    return this.events.filter(({ isAvailable }) => isAvailable);
  }

  /** Where something can be played that one camera has recorded: the searched one, or a copy of it. */
  getPlayableSpans(camera: Camera): readonly Spanning[] {
    const key = getListedKey(camera);
    return joinSpans(this.playableEvents().filter(({ source }) => source.key === key));
  }

  /** What the timeline draws in its two colours: what was recorded all the time, and what for a reason. */
  getStretches(): Record<'freeRun' | 'activity', Stretches> {
    const isFreeRun = ({ activeFlag }: MetadataEvent) => activeFlag === MetadataTypes.freeRun;
    this.#drawn ??= {
      freeRun: new Stretches(this.events.filter(isFreeRun)),
      activity: new Stretches(this.events.filter((event) => !isFreeRun(event))),
    };
    return this.#drawn;
  }
}

/** By the id of the cloud camera. */
type Archive = Readonly<Record<string, ArchiveMetadata>>;
type Recorded = KZWEB2.Metadata | null | undefined;
type Archived = Archive | null | undefined;

/** By how much an event is widened when a single picture is asked for: frames don't lie exactly on its edges. */
const FRAME_TIME_THRESHHOLD = 1000;

/** What one search has found, source by source: the model behind the timeline, the list of events and the playback. */
export class Metadata {
  /** Whether part of it lies where this client can't get it from. */
  readonly hasColdVideo: boolean;
  /** By the keys of the cameras that were searched, and of their copies. A microphone may have the same key. */
  readonly #videoItems = new Map<string, MetadataItem>();

  /** @param sources the raw data that it was built from, be it of several searches */
  private constructor(
    readonly start: Date,
    readonly end: Date,
    readonly items: readonly MetadataItem[],
    readonly sources: readonly (KZWEB2.Metadata | Archive)[],
    readonly coverage: Coverage,
  ) {
    const videos = items.filter(({ type }) => type === MetadataItemType.video);
    this.hasColdVideo = videos.some(({ events }) => events.some(({ isAvailable }) => !isAvailable));
    for (const item of videos) {
      for (const { source } of item.events) this.#videoItems.set(source.key, item);
    }
    for (const item of videos) this.#videoItems.set(item.source.key, item);
    Object.freeze(this); // so the search page isn't drawn again with each second that is played
  }

  /** @param inquiries who was asked; without them, the recorder and the cloud archive, and both have answered */
  static fromSourceData(
    start: Date,
    end: Date,
    sources: readonly SearchItem[],
    recorded?: Recorded,
    archived?: Archived,
    inquiries: readonly Inquiry[] = [inquire('recorder', { start, end }), inquire('cloud', { start, end })],
  ): Metadata {
    const items = sources.map((source) =>
      source instanceof AudioDevice
        ? new MetadataItem(source, MetadataItemType.audio, readSound(source, recorded))
        : new MetadataItem(
            source,
            MetadataItemType.video,
            readVideo(source, recorded, archived, { start, end }),
          ),
    );
    return new Metadata(
      start,
      end,
      items,
      [recorded, archived].filter((data) => data != null),
      new Coverage(inquiries),
    );
  }

  /**
   * What an extension of the span has found, or a cloud archive that has answered late, together with what was known
   * before. The span is the new one.
   */
  joinedTo(known: Metadata): Metadata {
    const isEarlier = this.start < known.start;
    const items = this.items.map((item, index) => {
      const before = known.items[index];
      if (before?.source.key !== item.source.key) return item;
      // A clip that lies over the edge between the two spans is found in both.
      const clips = new Set(before.events.map(({ svClipId }) => svClipId));
      const added = item.events.filter(({ svClipId }) => !svClipId || !clips.has(svClipId));
      const events = isEarlier ? [...added, ...before.events] : [...before.events, ...added];
      return new MetadataItem(item.source, item.type, events);
    });
    const coverage = new Coverage([...known.coverage.inquiries, ...this.coverage.inquiries]);
    return new Metadata(this.start, this.end, items, [...this.sources, ...known.sources], coverage);
  }

  /** The same with another session of the recorder, in place of one that has ended, for its single pictures. */
  withSession(recorded: KZWEB2.Metadata, former: KZWEB2.Metadata | null): Metadata {
    const sources = this.sources.map((source) => (source === former ? recorded : source));
    return new Metadata(this.start, this.end, this.items, sources, this.coverage);
  }

  /** What was found of a camera, also when it is asked for by a digital-PTZ view or a copy in the cloud. */
  findItem(camera: Camera): MetadataItem | undefined {
    // A view's own key may be that of another camera: recorders count the two apart.
    return this.#videoItems.get(getListedKey(camera));
  }

  /** What is known of a time, for a camera with its copies, or for all that was searched. */
  getFinding(time: Date, camera?: Camera): Finding {
    const items = camera ? [this.findItem(camera)] : this.items;
    return weightiest(items.flatMap((item) => (item ? this.#findAt(item, time) : [])));
  }

  #findAt({ source, playable, all }: MetadataItem, time: Date): readonly Finding[] {
    if (playable.covers(time.getTime())) return ['playable'];
    if (all.covers(time.getTime())) return ['inColdStorage'];
    return placesOf(source).map((place) => this.coverage.findGap(place, time));
  }

  /** The times of which it is known whether something was recorded. */
  getKnownSpans({ source }: MetadataItem): readonly Spanning[] {
    return this.coverage.getKnownSpans(placesOf(source));
  }

  /** Whether anything of it can be played or heard. */
  isPlayable(): boolean {
    return this.earliestEventAfter(new Date(0)) !== undefined;
  }

  hasEventForTime(time: Date): boolean {
    return this.items.some(({ playable }) => playable.covers(time.getTime()));
  }

  hasAudioEventForTime(time: Date): boolean {
    return this.items.some(({ type, all }) => type === MetadataItemType.audio && all.covers(time.getTime()));
  }

  eventsForTime(time: Date): MetadataEvent[] {
    return this.items.flatMap(({ playable }) => playable.at(time.getTime()));
  }

  /** The time nearest to another one at which anything was recorded, be it out of reach. Later ones go first. */
  findRecordedTime(time: Date): Date | undefined {
    const at = time.getTime();
    if (this.items.some(({ all }) => all.covers(at))) return time;
    const next = minBy(
      this.items.flatMap(({ all }) => all.firstAfter(at) ?? []),
      ({ start }) => start.getTime(),
    );
    const last = maxBy(
      this.items.flatMap(({ all }) => all.lastBefore(at) ?? []),
      ({ end }) => end.getTime(),
    );
    return (next ?? last)?.start;
  }

  /** Nothing when all begins at the time or before it. */
  earliestEventAfter(time: Date): MetadataEvent | undefined {
    const found = this.items.flatMap(({ playable }) => playable.firstAfter(time.getTime()) ?? []);
    return found.reduce<MetadataEvent | undefined>(
      (best, event) => (best && best.start <= event.start ? best : event),
      undefined,
    );
  }

  /** The one that ended last before the time. */
  earliestEventBefore(time: Date): MetadataEvent | undefined {
    const found = this.items.flatMap(({ playable }) => playable.lastBefore(time.getTime()) ?? []);
    return found.reduce<MetadataEvent | undefined>(
      (best, event) => (best && best.end >= event.end ? best : event),
      undefined,
    );
  }

  isAudioDeviceAvailable(): boolean {
    return this.items.some(({ type }) => type === MetadataItemType.audio);
  }

  /** Why a camera was recording at a time. */
  getTypesAt(camera: Camera, time: Date): readonly MetadataType[] {
    return this.findItem(camera)?.all.at(time.getTime())[0]?.types ?? [];
  }

  /** The address of a single picture; nothing where the camera itself has none, whatever its copies have. */
  getFrameAddress(camera: Camera, time: Date, size: FrameSize): string | undefined {
    const at = time.getTime();
    const key = getListedKey(camera);
    const hasPicture = this.findItem(camera)
      ?.all.touching(at - FRAME_TIME_THRESHHOLD + 1, at + FRAME_TIME_THRESHHOLD - 1)
      .some(({ source }) => source.key === key);
    if (!hasPicture) return undefined;
    if (camera.sourceType === CameraSourceTypes.cloudArchive) {
      const found = this.#findClips(camera.source.id);
      return found && CloudArchiveUtils.getSnapshotUrl(found.url, found.archiveId, time);
    }
    const source = recorderCameraOf(camera);
    const { width, height, quality } = size;
    return (
      (source && this.#findSession(time)?.getFrameAtTime(source, time, width, height, quality)) || undefined
    );
  }

  /** A session gives pictures of its own span alone, and each widening of a search has one. */
  #findSession(time: Date): KZWEB2.Metadata | undefined {
    const sessions = this.sources.filter((data) => data instanceof KZWEB2.Metadata);
    return sessions.find(({ start, end }) => start <= time && time <= end) ?? sessions[0];
  }

  #findClips(cameraId: string): ArchiveMetadata | undefined {
    const found = this.sources.map((data) => (data instanceof KZWEB2.Metadata ? undefined : data[cameraId]));
    return found.find((clips) => clips);
  }
}

/** In pixels, and 1 to 10. A cloud archive has one size and quality alone. */
export type FrameSize = { width: number; height: number; quality: number };

/** Where recordings of an item may lie: a camera, and its copies. */
const placesOf = (item: SearchItem): readonly SearchItem[] =>
  isCamera(item) ? [item, ...item.children] : [item];

/** Web services and clouds send stretches without a time. One with an end before its start would never be found. */
const isUsable = (start: Date | null, end: Date | null): boolean =>
  start !== null && end !== null && start.getTime() > 0 && start.getTime() <= end.getTime();

function readStretches(source: SearchItem, stretches: readonly KZWEB2.MetadataItem[]): MetadataEvent[] {
  const typeOf = (flag = '') => KZWEB2MetadataFlagsToMetadataTypes.get(flag);
  return stretches.flatMap(({ start, end, flags, activeFlag }) =>
    start && end && isUsable(start, end)
      ? {
          source,
          start,
          end,
          types: flags.flatMap((flag) => typeOf(flag) ?? []),
          activeFlag: typeOf(activeFlag),
        }
      : [],
  );
}

function readSound(device: AudioDevice, recorded: Recorded): MetadataEvent[] {
  const found = recorded?.audioInputs.find(({ instance }) => instance === device.source);
  return readStretches(device, found?.metadata ?? []);
}

function readVideo(camera: Camera, recorded: Recorded, archived: Archived, span: Spanning): MetadataEvent[] {
  const own =
    camera.sourceType === CameraSourceTypes.cloudArchive
      ? readClips(camera, archived?.[camera.source.id]).filter((clip) => overlap(clip, span))
      : readStretches(
          camera,
          recorded?.cameras.find(({ instance }) => instance !== null && instance === camera.source)
            ?.metadata ?? [],
        ).map((event) => ({ ...event, svClipId: null, isAvailable: true }));
  // Copies on two clouds have the same key, and only one of the clouds was searched.
  const children = uniqBy(camera.children, ({ key }) => key);
  return [...own, ...children.flatMap((child) => readVideo(child, recorded, archived, span))];
}

/** Clouds are asked for a little more than was searched, and what lies there alone was not found by the search. */
const overlap = (clip: Spanning, searched: Spanning): boolean =>
  clip.start < searched.end && clip.end > searched.start;

const UNREACHABLE_TIERS: readonly number[] = [
  ArchiveBlobTier.ArchiveStorage,
  ArchiveBlobTier.MovingHotFromArchive,
];

const readClips = (camera: Camera, found?: ArchiveMetadata): MetadataEvent[] =>
  (found?.items ?? []).flatMap(({ start, end, type, clipId, blobTier }) => {
    if (!isUsable(start, end)) return [];
    const kind = KZWEB2MetadataFlagsToMetadataTypes.get(type) ?? MetadataTypes.freeRun;
    const isAvailable = !UNREACHABLE_TIERS.includes(blobTier);
    return { source: camera, start, end, types: [kind], activeFlag: kind, svClipId: clipId, isAvailable };
  });
