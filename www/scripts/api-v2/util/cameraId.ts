/**
 * The id of a camera that a recorder names only by its parts. Plugin and interface share their bits: the recorders
 * compute it so, and the ids must be theirs.
 */
export function pidToCameraId(
  pluginId: number,
  interfaceId: number,
  deviceId: number,
  contextId = 0,
): number {
  return (contextId << 28) | pluginId | (deviceId << 8) | interfaceId;
}
