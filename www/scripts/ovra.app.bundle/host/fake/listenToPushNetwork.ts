import { createUuid } from '../../../api-v2/channel/uuid';
import type { PushedNotification } from '../phoneShell';

/** Milliseconds between two attempts to reach the network. */
const PATIENCE = 2000;

const TOKEN_KEY = 'fakePhoneToken';

/** Whether the application has asked for notifications before. */
export const isKnownToNetwork = (): boolean => localStorage.getItem(TOKEN_KEY) !== null;

/** By what the network knows this phone. It stays the same until the browser forgets the page. */
export function getToken(): string {
  const token = localStorage.getItem(TOKEN_KEY) ?? createUuid();
  localStorage.setItem(TOKEN_KEY, token);
  return token;
}

/** Listens for as long as the page lives, and gives what has all that happen of which this phone is notified. */
export function listenToPushNetwork(
  token: string,
  onNotification: (notification: PushedNotification) => void,
): () => void {
  const url: string | undefined = import.meta.env.VITE_PUSH_NETWORK_URL;
  if (!url) return () => undefined; // the web service is no demo
  let socket: WebSocket;
  const connect = () => {
    socket = new WebSocket(`${url.replace(/^http/, 'ws')}?token=${token}`);
    socket.onmessage = ({ data }: MessageEvent<string>) => onNotification(JSON.parse(data));
    socket.onclose = () => setTimeout(connect, PATIENCE);
  };
  connect();
  return () => socket.readyState === WebSocket.OPEN && socket.send('');
}
