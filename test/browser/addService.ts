import { onTestFinished } from 'vitest';
import type * as KZWEB2 from '../../www/scripts/api-v2';
import ServiceActions from '../../www/scripts/ovra.app.bundle/actions/ServiceActions';
import { createService } from '../../www/scripts/ovra.app.bundle/stores/service/createService';
import type { MigratedService } from '../../www/scripts/ovra.app.bundle/types/MigratedService';
import { forgetRun } from './forgetRun';

let added = 0;

/** Adds a web service for the running test, as if the user had typed in its address. */
export function addService(url: string, settings: Partial<MigratedService> = {}): KZWEB2.Service {
  added += 1;
  const { service, userData } = createService({ slug: `web${added}`, url, protocol: '', ...settings });
  ServiceActions.addService({ service, userData });
  onTestFinished(forgetRun);
  return service;
}
