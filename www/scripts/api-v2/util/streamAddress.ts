const octet = '(?:25[0-5]|2[0-4]\\d|[01]?\\d?\\d)';
const ipAddress = new RegExp(`\\b(?:${octet}\\.){3}${octet}\\b`);

/** A host name behind the scheme and, where there is one, "user:password@". */
const hostName = /(?:rtsp|https?):\/\/(?:[^\s/?#]*@)?([\w.-]+)/i;

/** The host of a camera's stream address. An IPv4 address anywhere in it comes first. */
export function parseRtspIpAddress(text: unknown): string | null {
  if (typeof text !== 'string') return null;
  return ipAddress.exec(text)?.[0] ?? hostName.exec(text)?.[1] ?? null;
}
