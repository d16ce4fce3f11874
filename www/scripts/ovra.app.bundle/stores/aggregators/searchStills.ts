import type { FrameSize } from '../../libs/search/Metadata';
import type { StillAddress } from '../../libs/video/loadStill';
import { type Camera, getListedKey } from '../../types/Camera';
import { CameraSourceTypes } from '../../types/CameraSourceTypes';
import PanelStore from '../PanelStore';
import SearchStore from '../SearchStore';
import SettingsStore from '../SettingsStore';
import { getSubstitutes } from './substitutes';

/** Where the picture lies that a searched camera, or a copy of it, has recorded at a time. */
export function findStill(camera: Camera, time: Date, size: FrameSize): StillAddress | undefined {
  const { width, height, quality } = size;
  const url = SearchStore.getUrlForFrameAtTime(camera, time, width, height, quality);
  return url ? { url, isInCloud: camera.sourceType === CameraSourceTypes.cloudArchive } : undefined;
}

/** What a panel shows while somebody drags through a recording. */
export type PlayedStill = {
  /** Two stills with the same key are the same. */
  key: string;
  time: Date;
  /** None where nothing is recorded. */
  address?: StillAddress;
};

const SECOND = 1000;

/**
 * The single picture that comes nearest to what a panel would play at a time, in the place from which it would play it.
 * Recorders tell pictures apart by whole seconds.
 *
 * @param size nothing for that of the camera
 */
export function findPlayedStill(
  camera: Camera,
  time: Date,
  { width, height } = { width: 0, height: 0 },
): PlayedStill {
  const item = SearchStore.getMetadata()?.findItem(camera);
  const events = item?.playable.at(time.getTime()) ?? [];
  const substitutes = getSubstitutes(camera, item);
  const places = [camera, ...camera.children, ...substitutes].flatMap((place) => {
    const event = events.find(({ source }) => source.key === getListedKey(place));
    return event ? { place, start: event.start.getTime() } : [];
  });
  const preferred = PanelStore.getPreferredSource();
  const isPreferred = ({ place }: { place: Camera }) =>
    place.sourceType === preferred && !substitutes.includes(place);
  const played = places.find(isPreferred) ?? places[0];
  if (!played) return { key: 'nothing', time };
  const second = Math.floor(time.getTime() / SECOND) * SECOND;
  const start = new Date(Math.max(second, played.start));
  const size = { width, height, quality: SettingsStore.getImageQuality() };
  return {
    key: `${played.place.key} ${start.getTime()}`,
    time: start,
    address: findStill(played.place, start, size),
  };
}
