import { getPhoneShell } from '../../host/phoneShell';

export const isAndroid = (): boolean => getPhoneShell()?.device?.platform === 'Android';
export const isiOS = (): boolean => getPhoneShell()?.device?.platform === 'iOS';
export const isBrowser = (): boolean => !getPhoneShell();

/** Whether a web storage is offered and takes data. */
export function deviceSupportsStorageType(kind: 'localStorage' | 'sessionStorage'): boolean {
  const probe = 'storage-probe';
  let storage: Storage | undefined;
  try {
    storage = window[kind]; // reading it fails where the user has forbidden storage
    storage.setItem(probe, probe);
    storage.removeItem(probe);
    return true;
  } catch {
    return Boolean(storage?.length); // full, but what it holds can still be read and replaced
  }
}
