import { RELOAD_KEY } from '../../host/webViewReload';
import { isLeftSoundKey } from '../../libs/audio/leftSound';
import { SHARED_FILES_KEY } from '../../libs/device/sharedFiles';
import { isThumbnailKey } from '../../libs/video/thumbnailCache';
import { INSTALLATION_KEY } from '../installation';
import { SECTIONS } from './container';
import { LEFT_OVER } from './finishReset';
import { JOURNAL_KEY } from './journal';
import { isArrangementKey } from './ownTexts';
import { SCROLL_VIEW_KEY } from './scrollViewPlace';

const LOG_LEVEL_KEY = 'log'; // that of the logger's database

const OWN_KEYS = [
  ...SECTIONS,
  JOURNAL_KEY,
  LEFT_OVER,
  SCROLL_VIEW_KEY,
  RELOAD_KEY,
  INSTALLATION_KEY,
  SHARED_FILES_KEY,
  LOG_LEVEL_KEY,
];

/**
 * Removes all that this client has put into a web storage. The browser client may lie at the same origin, and keeps things of its own
 * there.
 */
export function removeOwnEntries(storage: Storage): void {
  const isOwn = (key: string) =>
    OWN_KEYS.includes(key) || isArrangementKey(key) || isThumbnailKey(key) || isLeftSoundKey(key);
  for (const key of Object.keys(storage).filter(isOwn)) storage.removeItem(key);
}
