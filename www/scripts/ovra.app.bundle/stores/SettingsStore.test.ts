/*
 * Drives the settings store through its actions and reads the outcome from its getters and its
 * stored document. The store is shared by the tests, so a reset before each one puts the defaults
 * back. Bounds on updates come first, then the loading of incomplete or damaged documents, then
 * the round trip through storage and backup.
 */
import { beforeEach, expect, test } from 'vitest';
import ApplicationActions from '../actions/ApplicationActions';
import SettingsActions from '../actions/SettingsActions';
import SettingsStore from './SettingsStore';

/**
 * Laid out like the stored document, not like the store's state, which has no `video` and
 * `display` parts.
 */
const DEFAULTS = {
  video: {
    ptz: { opacity: 50 },
    quality: 8,
    overlays: { associations: true, labels: true },
    inactivityTimeout: { time: 1, enabled: false },
  },
  display: { thumbnails: { cameras: true } },
};

beforeEach(() => ApplicationActions.resetAllData());

test('numbers stay within their bounds, and a time of none switches the timeout off for good', () => {
  SettingsActions.updateImageQuality(0);
  SettingsActions.updatePtz({ opacity: 150 });
  expect([SettingsStore.getImageQuality(), SettingsStore.getPtzSettings()]).toEqual([1, { opacity: 100 }]);

  SettingsActions.setInactivityTimeoutEnabled(true);
  SettingsActions.updateInactivityTimeout(5);
  expect(SettingsStore.getInactivityTimeoutEnabled()).toBe(true);
  // A time of 0 makes `enabled` false, and the 10 that follows finds it false already, so a new
  // time alone can't switch the timeout on again.
  SettingsActions.updateInactivityTimeout(0);
  SettingsActions.updateInactivityTimeout(10);
  expect(SettingsStore.toStorageData().video.inactivityTimeout).toEqual({ time: 10, enabled: false });
});

// Loading doesn't clamp as the update actions do: a stored quality of 25 comes back as 25.
test.each([
  { what: 'nothing', document: {}, video: {} },
  { what: 'a number beyond the bounds', document: { video: { quality: 25 } }, video: { quality: 25 } },
  {
    what: 'values of other kinds',
    document: {
      video: { quality: '5', ptz: null, overlays: [true], inactivityTimeout: { time: null, enabled: 1 } },
      display: 'none',
    },
    video: {},
  },
])('a document with $what changes what it holds, and nothing else', ({ document, video }) => {
  SettingsActions.loadStorageData(document);
  expect(SettingsStore.toStorageData()).toEqual({ ...DEFAULTS, video: { ...DEFAULTS.video, ...video } });
});

test('the whole document comes back, also from a backup, which may lack it', () => {
  SettingsActions.updateImageQuality(3);
  SettingsActions.updateAssociationLabelsEnabled(false);
  SettingsActions.updateCameraListThumbnailEnabled(false);
  SettingsActions.setInactivityTimeoutEnabled(true);
  const document = SettingsStore.toExportData();

  ApplicationActions.resetAllData();
  expect(JSON.stringify(SettingsStore.toStorageData())).toBe(JSON.stringify(DEFAULTS)); // in the same order
  ApplicationActions.applyRestoreData({ settings: document });
  // A backup without settings must leave alone what the one before it has restored.
  ApplicationActions.applyRestoreData({ settings: null });
  expect(SettingsStore.toStorageData()).toEqual(document);
});
