/** An address as the library uses it: with a scheme in lower case, and a slash at the end. */
export function normaliseAddress(address: string): string {
  const closed = address.endsWith('/') ? address : `${address}/`;
  const scheme = /^https?:\/\//i.exec(closed)?.[0];
  return scheme ? scheme.toLowerCase() + closed.slice(scheme.length) : `http://${closed}`;
}

/** Whether an address lies on the origin of the page. */
export function isOwnOrigin(address: string): boolean {
  try {
    return new URL(address).origin === location.origin;
  } catch {
    return false; // what the user typed may be no address at all
  }
}
