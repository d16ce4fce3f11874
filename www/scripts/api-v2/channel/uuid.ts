const UUID_LENGTH = 16;

/** A random UUID. `crypto.randomUUID` is missing on pages without HTTPS. */
export function createUuid(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(UUID_LENGTH));
  // Both mark it as a random one.
  bytes[6] = ((bytes[6] ?? 0) & 0x0f) | 0x40;
  bytes[8] = ((bytes[8] ?? 0) & 0x3f) | 0x80;
  return toUuid(bytes);
}

export function toUuid(bytes: Uint8Array): string {
  const digits = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  return digits.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}

export const fromUuid = (uuid: string): Uint8Array =>
  Uint8Array.from(uuid.match(/[\da-f]{2}/gi) ?? [], (pair) => Number.parseInt(pair, 16));
