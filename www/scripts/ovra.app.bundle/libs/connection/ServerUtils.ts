import * as KZWEB2 from '../../../api-v2';

export function hasPTZPermission(server?: KZWEB2.Server | null): boolean {
  return server?.getCurrentPermissions()?.livePermissions?.ptz ?? false;
}

/** Whether the user may change the settings of the recorder's cameras. */
export function hasCameraEditPermissions(server?: KZWEB2.Server | null): boolean {
  const level = server?.getCurrentPermissions()?.accessLevel;
  return level === KZWEB2.accessLevelType.powerUser || level === KZWEB2.accessLevelType.fullAdmin;
}
