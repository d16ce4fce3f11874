/*
 * Sets the headers that let a page of another origin read the service's replies.
 */
import type { ServerResponse } from 'node:http';
import type { DemoRequest } from './http';

/** Any page may ask, with its cookies, as the web services from 7.6.0 on allow. */
export function allowOrigin({ incoming }: DemoRequest, response: ServerResponse): void {
  const { origin } = incoming.headers;
  if (!origin) return;
  // The origin is repeated because browsers refuse "*" for requests with cookies.
  response.setHeader('Access-Control-Allow-Origin', origin);
  // Keeps caches from giving one origin's reply to another.
  response.setHeader('Vary', 'Origin');
  response.setHeader('Access-Control-Allow-Credentials', 'true');
  response.setHeader('Access-Control-Allow-Headers', 'Authorization, X-Service-Authorization, Content-Type');
  response.setHeader('Access-Control-Expose-Headers', 'X-Service-Authorization, X-Duration, X-Server-Time');
  response.setHeader('Access-Control-Allow-Methods', 'GET, HEAD, POST, PUT, DELETE');
}
