/*
 * Turns calls about passwords, sessions and log-ins into changes and counts on a site. Calls that
 * take a recorder look it up with `findRecorder` first.
 */
import { changePassword, revokeLoginTokens } from './changePassword';
import type { SessionSteering } from './SessionSteering';
import type { Site } from './Site';

export const steerSessions = (site: Site): SessionSteering => ({
  refuseLogins(recorder, status) {
    site.findRecorder(recorder).refusesWith = status;
  },
  setPassword(recorder, username, password) {
    const user = site.findRecorder(recorder).users.find(({ name }) => name === username);
    // An unknown name stops here, before any password changes, so that a misspelt user fails the
    // test at once.
    if (!user) throw new Error(`There is no user ${username}.`);
    changePassword(site, user, password);
  },
  revokeLoginTokens: (recorder) => revokeLoginTokens(site, site.findRecorder(recorder).users),
  refuseSessionChecks(isRefusing) {
    site.refusesSessionChecks = isRefusing;
  },
  endSession: (sessionId) => site.sessions.end(sessionId),
  endSessions: () => site.endSessions(),
  openSessions: (recorder) => site.sessions.on(site.findRecorder(recorder)).length,
  // Four separate stores are counted, one for each kind of log-in.
  openLogins: () => ({
    recorder: site.sessions.countLogins(),
    service: site.serviceTokens.countValid(),
    archive: site.archiveTokens.countValid(),
    device: site.deviceLogins.countValid(),
  }),
  secrets: () => site.secrets.list(),
});
