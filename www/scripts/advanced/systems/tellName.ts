import type { Server } from '../../api-v2/Server';
import { publish } from '../core/bus';

/** The names by which everybody knows the systems. */
const told = new WeakMap<Server, string>();

/** Tells the name of a system if it is a new one, whoever has heard of it first: its list, its log-in, or the user. */
export function tellName(server: Server): void {
  const { name } = server;
  const before = told.get(server);
  told.set(server, name);
  if (before !== undefined && before !== name) publish('systemNameChanged', server, name);
}
