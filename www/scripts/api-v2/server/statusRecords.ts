import type { Server } from '../Server';

export class Status {}

export class ServerStatus {
  constructor(readonly server?: Server) {}
}
