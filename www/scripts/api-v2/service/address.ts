/** An address as the library uses it: with a scheme in lower case, and a slash at the end. */
export function normaliseAddress(address: string): string {
  const closed = address.endsWith('/') ? address : `${address}/`;
  const scheme = /^https?:\/\//i.exec(closed)?.[0];
  return scheme ? scheme.toLowerCase() + closed.slice(scheme.length) : `http://${closed}`;
}
