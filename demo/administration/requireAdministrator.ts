import type { DemoRequest, RouteTable } from '../http';
import { notPermitted } from '../Refusal';
import type { Site } from '../Site';

/** It travels in a header, or in the parameter `auth` when the log-in happened without headers. */
export function administrationToken({ data, incoming }: DemoRequest): string {
  const header = incoming.headers['x-service-authorization'];
  return typeof header === 'string' ? header.replace(/^Bearer /, '') : (data.get('auth') ?? '');
}

/** Refuses whoever hasn't logged in to the administration. */
export function requireAdministrator({ administrationTokens }: Site, request: DemoRequest): void {
  if (!administrationTokens.isValid(administrationToken(request))) throw notPermitted();
}

/** The same operations for administrators only. */
export const forAdministrators = (site: Site, routes: RouteTable): RouteTable =>
  Object.fromEntries(
    Object.entries(routes).map(([name, route]) => [
      name,
      (request: DemoRequest) => {
        requireAdministrator(site, request);
        return route(request);
      },
    ]),
  );
