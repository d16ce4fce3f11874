/** Earlier versions of the application have left the sound of searches behind in the web storages, under such keys. */
export const isLeftSoundKey = (key: string): boolean => key.startsWith('NVR-MOBILE-PCM-DATA-');
