/** Where a web service has the socket of its subscription channel. */
export class WebsocketConfig {
  readonly host: string;

  /**
   * @param host may have a scheme; that of the page when there is nothing else to it
   * @param sslPort the port for pages that came over HTTPS
   */
  constructor(
    host = '',
    readonly port = 0,
    readonly sslPort = 0,
  ) {
    this.host = host.replace(/^https?:\/\//, '').replace(/\/$/, '') || location.hostname;
  }

  getUrl(): string {
    const host = hostNameOf(this.host);
    return location.protocol === 'https:' ? `wss://${host}:${this.sslPort}` : `ws://${host}:${this.port}`;
  }
}

/** Without a port and a path of its own. An IPv6 address is full of colons, and needs its brackets. */
function hostNameOf(host: string): string {
  const [address = ''] = host.split('/');
  const [bracketed] = /^\[[^\]]*\]/.exec(address) ?? [];
  if (bracketed) return bracketed;
  const [name = '', ...more] = address.split(':');
  return more.length > 1 ? `[${address}]` : name;
}
