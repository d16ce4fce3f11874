/** None for an address that isn't one of a WebSocket. */
export const hostOfSocket = (address: string): string | undefined => /^wss?:\/\/([^/?]+)/i.exec(address)?.[1];
