import * as KZWEB2 from '../../../api-v2';
import type { AddedService } from '../../actions/ServiceActions';
import type { MigratedService } from '../../types/MigratedService';

/** Makes the live object of a web service from what the settings hold of it, and what the user decided about it. */
export function createService({
  slug,
  url,
  name,
  protocol,
  auth,
  serverDefaults,
}: MigratedService): AddedService {
  const service = new KZWEB2.Service(url, '', url);
  service.slug = slug;
  service.name = name || service.url();
  service.ignoreXss = true; // the phone's web view may ask any origin
  service.jpegForwarding = new KZWEB2.ServiceJpegForwardingSettings(true, 0, 0);
  return {
    service,
    userData: {
      slug,
      url: service.url(),
      name: service.name,
      enabled: true,
      authUsername: auth?.enabled ? auth.username : '',
      authPassword: auth?.enabled ? auth.password : '',
      useDefaultCredentials: serverDefaults?.useCredentials ?? false,
      defaultUsername: serverDefaults?.useCredentials ? serverDefaults.username : '',
      defaultPassword: serverDefaults?.useCredentials ? serverDefaults.password : '',
      enableAllServers: serverDefaults?.enableAllServers ?? false,
      unknownProtocol: protocol === '',
      enteredUrl: url,
    },
  };
}
