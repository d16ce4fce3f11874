/**
 * The lists that hardly any first page waits for. They load with the first of them: the mobile client asks for nearly all at
 * every start, once its first page is there, and the browser client for none. `Service` says where they are: nothing else imports
 * this file.
 */

export { getAssociations } from '../camera/associations';
export { getThumbnailSearch } from '../camera/thumbnailSearch';
export { getAnalyticRules } from '../server/analyticRules';
export { getArchiveTargets } from '../server/archiveTargets';
export { getEvents } from '../server/events';
export { getSecurityIntegrationsDevices } from '../server/securityIntegrations';
export { getCases } from '../service/cases';
export { getEventMonitorProfiles } from '../service/eventMonitorProfiles';
export { getTours } from '../service/tours';
