import { steadyNow } from '@brinmoor/chain';
import { isOwnedBy } from '../../types/StoreUtils';
import { deviceSupportsStorageType } from '../device/device';
import { MemoryStorage } from '../device/MemoryStorage';

/** Characters of the five million or so that a session storage takes. Sound is kept there as well. */
const MOST_STORED = 2_000_000;

const MOST_IN_MEMORY = 1000;

/** The key of a camera, "-" and a size. Nothing else in the storage is named like that. */
export const isThumbnailKey = (key: string): boolean => /\/\|.*-\d+$/s.test(key);

/** The pictures of cameras that lists have shown, as data URLs. As many as have room there outlive a reload. */
class ThumbnailCache {
  readonly #storage = deviceSupportsStorageType('sessionStorage') ? sessionStorage : new MemoryStorage();
  /** Characters. Unknown until the first picture comes. */
  #storedLength: number | undefined;
  /** What has found no room in the storage, the oldest first. */
  readonly #others = new Map<string, string>();
  /** When each picture has come, by `steadyNow`, unless an earlier run has left it. */
  readonly #times = new Map<string, number>();

  find(key: string): string | undefined {
    return this.#others.get(key) ?? this.#storage.getItem(key) ?? undefined;
  }

  /** In milliseconds. */
  ageOf(key: string): number {
    return steadyNow() - (this.#times.get(key) ?? Number.NEGATIVE_INFINITY);
  }

  /** Takes the place of the picture before. */
  keep(key: string, picture: string): void {
    this.#remove(key);
    this.#times.set(key, steadyNow());
    if (this.#store(key, picture)) return;
    this.#others.set(key, picture);
    const [oldest] = this.#others.keys();
    if (oldest !== undefined && this.#others.size > MOST_IN_MEMORY) this.#others.delete(oldest);
  }

  /** Forgets the pictures of a web service; without its key, those of all. */
  forget(serviceKey?: string): void {
    const isConcerned = (key: string) => serviceKey === undefined || isOwnedBy(key, [serviceKey]);
    for (const key of [...this.#storedKeys(), ...this.#others.keys()].filter(isConcerned)) this.#remove(key);
    this.#storedLength = undefined;
  }

  #remove(key: string): void {
    const stored = this.#storage.getItem(key);
    if (stored !== null) this.#storage.removeItem(key);
    if (stored !== null && this.#storedLength !== undefined) this.#storedLength -= key.length + stored.length;
    this.#others.delete(key);
    this.#times.delete(key);
  }

  #store(key: string, picture: string): boolean {
    this.#storedLength ??= this.#measure();
    const length = this.#storedLength + key.length + picture.length;
    if (length > MOST_STORED) return false;
    try {
      this.#storage.setItem(key, picture);
    } catch {
      return false; // full of other things
    }
    this.#storedLength = length;
    return true;
  }

  #storedKeys(): string[] {
    const keys = Array.from({ length: this.#storage.length }, (_, index) => this.#storage.key(index) ?? '');
    return keys.filter(isThumbnailKey);
  }

  #measure(): number {
    const lengths = this.#storedKeys().map((key) => key.length + (this.#storage.getItem(key)?.length ?? 0));
    return lengths.reduce((sum, length) => sum + length, 0);
  }
}

export const thumbnailCache = new ThumbnailCache();
