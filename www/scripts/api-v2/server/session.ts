import type { Callback } from '../request/call';
import type { Server } from '../Server';
export function logout(_server: Server, _callback?: Callback): void {
  throw new Error('not built yet');
}
export function notifyUse(_server: Server, _callback?: Callback): void {
  throw new Error('not built yet');
}
export function checkSession(_server: Server, _callback: Callback<[boolean]>): void {
  throw new Error('not built yet');
}
