/*
 * Answers `health` with live counts of uptime and sessions, and with fixed figures for the machine
 * and its processes. The version that the site plays decides which fields are there, so that
 * clients can be tried against older and newer services.
 */
import { administrationToken } from '../administration/requireAdministrator';
import { type RouteTable, succeed } from '../http';
import { notPermitted } from '../Refusal';
import type { Site } from '../Site';

const MEGABYTE = 2 ** 20;

/** How the web service and its machine are doing. Newer versions tell more. */
export const healthRoutes = (site: Site): RouteTable => ({
  health: (request) => {
    const token = administrationToken(request);
    // The token is optional, but one that is sent has to be valid.
    if (token && !site.administrationTokens.isValid(token)) throw notPermitted();

    const sessions = site.recorders.flatMap((recorder) => site.sessions.on(recorder));
    const streams = { compressed: 0, uncompressed: sessions.length };
    // Spreading `false` adds nothing, so an older version lacks the field altogether. Version 8.0,
    // for example, lists its connections and has all the other fields, while from 9.2 on `servers`
    // is an empty list.
    return succeed({
      uptime: Math.round((Date.now() - site.startedAt.getTime()) / 1000),
      servers: site.isBefore('9.2') ? connections(site) : [],
      ...(!site.isBefore('7.1.8') && { version: versions(site), os }),
      ...(!site.isBefore('7.7.5700') && { streams, processes, system }),
    });
  },
});

const connections = (site: Site) =>
  site.recorders.map((recorder) => {
    // One name for each session, so a user who is logged in twice is listed and counted twice.
    const users = site.sessions.on(recorder).map(({ username }) => username);
    return {
      serverID: recorder.id,
      serverAddress: recorder.address,
      liveConnections: users.length,
      searchConnections: 0,
      passthroughError: 0,
      users,
      ...(!site.isBefore('7.7.5700') && { streams: { compressed: 0, uncompressed: users.length } }),
    };
  });

const versions = ({ version }: Site) => ({ service: version, kzapi: '24.09.0.7', webServer: '2.4.1' });

const os = {
  system: 'Linux',
  release: '5.10',
  version: '#1',
  machine: 'x86_64',
  processor: 'x86_64',
  node: 'gateway',
};

const processes = [
  { name: 'web', cpu: 3, ram: 120 * MEGABYTE, serverId: null },
  { name: 'transcoder', cpu: 9, ram: 310 * MEGABYTE, serverId: null },
];

const system = { cores: 4, memory: { total: 8192 * MEGABYTE, available: 5120 * MEGABYTE }, cpu: 12 };
