import { type PlatformType, PlatformTypes } from '../../types/SupportedPlatforms';

/** The most panels that are shown at once: with more, a picture would be too small to tell anything. */
export const MaxPanelsByPlatform: Readonly<Record<PlatformType, number>> = {
  [PlatformTypes.phone]: 9,
  [PlatformTypes.tablet]: 16,
  [PlatformTypes.browser]: 16,
  [PlatformTypes.unknown]: 9,
};
