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

  dismissSplashScreen() {
    return {};
  }

  completeStartup() {
    return {};
  }

  serverStartupComplete(server: KZWEB2.Server) {
    return server;
  }
}

const StartupActions = appFlux.createActions(StartupActionSet, 'StartupActions');
export default StartupActions;
