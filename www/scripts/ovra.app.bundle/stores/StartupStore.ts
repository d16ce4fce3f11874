import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import StartupActions from '../actions/StartupActions';
import { appFlux, StoreModel } from '../libs/appFlux';

type StartupState = {
  started: boolean;
  complete: boolean;
  /** Begins with 1, so that the progress is full only when the start is complete. */
  totalSteps: number;
  currentStep: number;
  currentDescription: string;
  splashScreenVisible: boolean;
  /** Whether it is settled in which language the application speaks. */
  retrievedLanguage: boolean;
  /** The recorders that are ready, in the order in which they became so. */
  completeServers: readonly KZWEB2.Server[];
  /** How often all data was reset. It tells one start-up from the next where neither is complete. */
  resetCount: number;
};

/** How far the start of the application has come. */
class StartupStoreModel extends StoreModel<StartupState> {
  constructor() {
    super({
      started: false,
      complete: false,
      totalSteps: 1,
      currentStep: 0,
      currentDescription: '',
      splashScreenVisible: true,
      retrievedLanguage: false,
      completeServers: [],
      resetCount: 0,
    });
    this.bindListeners({
      onBeginStartup: StartupActions.beginStartup,
      onUpdateDescription: StartupActions.updateDescription,
      onAddSteps: StartupActions.addSteps,
      onIncrementCurrentStep: StartupActions.incrementCurrentStep,
      onDismissSplashScreen: StartupActions.dismissSplashScreen,
      onCompleteStartup: StartupActions.completeStartup,
      onServerStartupComplete: StartupActions.serverStartupComplete,
      onApplyRestoreData: ApplicationActions.applyRestoreData,
      onSetPreferredLanguage: ApplicationActions.setPreferredLanguage,
      onResetAllData: ApplicationActions.resetAllData,
    });
  }

  onBeginStartup() {
    this.setState({ started: true });
  }

  onUpdateDescription(currentDescription: string) {
    this.setState({ currentDescription });
  }

  onAddSteps(count: number) {
    this.setState({ totalSteps: this.state.totalSteps + count });
  }

  onIncrementCurrentStep() {
    this.setState({ currentStep: this.state.currentStep + 1 });
  }

  onDismissSplashScreen() {
    this.setState({ splashScreenVisible: false });
  }

  onCompleteStartup() {
    this.setState({
      complete: true,
      currentStep: this.state.totalSteps,
      currentDescription: KZ._('Startup Complete'),
      splashScreenVisible: false,
    });
  }

  onServerStartupComplete(server: KZWEB2.Server) {
    this.setState({ completeServers: [...this.state.completeServers, server] });
  }

  onApplyRestoreData() {
    this.setState({ retrievedLanguage: true });
  }

  onSetPreferredLanguage() {
    this.setState({ retrievedLanguage: true });
  }

  onResetAllData() {
    const resetCount = this.state.resetCount + 1;
    this.recycle();
    this.setState({ resetCount });
  }

  static isStarted(): boolean {
    const { started, retrievedLanguage } = StartupStore.getState();
    return started && retrievedLanguage;
  }

  static isSplashScreenVisible(): boolean {
    return StartupStore.getState().splashScreenVisible;
  }

  static isComplete(): boolean {
    return StartupStore.getState().complete;
  }

  static getResetCount(): number {
    return StartupStore.getState().resetCount;
  }

  static getTotalSteps(): number {
    return StartupStore.getState().totalSteps;
  }

  static getCurrentStep(): number {
    return StartupStore.getState().currentStep;
  }

  static getCurrentDescription(): string {
    return StartupStore.getState().currentDescription;
  }

  static getCompletedServers(): readonly KZWEB2.Server[] {
    return StartupStore.getState().completeServers;
  }
}

const StartupStore = appFlux.createStore(StartupStoreModel, 'StartupStore');
export default StartupStore;
