import type { Server } from '../Server';

/** Access to the devices that a recorder has configured. */
export class ServerConfig {
  constructor(readonly server: Server) {}
}
