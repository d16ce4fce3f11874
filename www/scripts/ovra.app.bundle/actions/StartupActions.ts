import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';

/** How the start of the application gets on. */
class StartupActionSet {
  beginStartup() {
    return {};
  }

  /** Tells the user what is being done now. */
  updateDescription(description: string) {
    return description;
  }

  addSteps(count: number) {
    return count;
  }

  incrementCurrentStep() {
    return {};
  }

  /** The first page is there. */
  completeStartup() {
    return {};
  }

  /** All log-ins have been tried, or nobody waits for them any longer. */
  endStartup() {
    return {};
  }

  serviceStartupComplete(service: KZWEB2.Service) {
    return service;
  }

  serverStartupComplete(server: KZWEB2.Server) {
    return server;
  }
}

const StartupActions = appFlux.createActions(StartupActionSet, 'StartupActions');
export default StartupActions;
