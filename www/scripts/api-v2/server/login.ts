import type { LoginCallback, Server } from '../Server';
export function login(
  _server: Server,
  _callback: LoginCallback,
  _username: string,
  _password: string,
  _save: boolean,
): void {
  throw new Error('not built yet');
}
export function loginToken(
  _server: Server,
  _callback: LoginCallback,
  _username: string,
  _token: string,
): void {
  throw new Error('not built yet');
}
export function loginStoredCredentials(_server: Server, _callback: LoginCallback): void {
  throw new Error('not built yet');
}
