/** Nothing for a text that is no complete address. */
export function parseAddress(text: string): URL | undefined {
  try {
    return new URL(text);
  } catch {
    return undefined; // the caller knows what that means
  }
}

/** An address without the user name and the password that may stand in it. */
export function withoutLogin(address: URL): string {
  const open = new URL(address);
  open.username = '';
  open.password = '';
  return open.href;
}

/** A part of an address as people read it. */
export function decodePart(part: string): string {
  try {
    return decodeURIComponent(part);
  } catch {
    return part; // a percent sign that means itself
  }
}
