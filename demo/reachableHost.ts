import { isIPv6 } from 'node:net';
import { networkInterfaces } from 'node:os';

/** The host by which an address names a server that listens there. One that listens everywhere is named as other devices reach it. */
export function reachableHost(address: string): string {
  const isEverywhere = address === '0.0.0.0' || address === '::';
  const others = isEverywhere ? Object.values(networkInterfaces()).flatMap((known = []) => known) : [];
  const inNetwork = others.find(({ family, internal }) => family === 'IPv4' && !internal)?.address;
  const host = inNetwork ?? (isEverywhere ? '127.0.0.1' : address);
  return isIPv6(host) ? `[${host}]` : host;
}
