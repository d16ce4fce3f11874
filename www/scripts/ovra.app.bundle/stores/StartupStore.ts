import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import StartupActions from '../actions/StartupActions';
import { appFlux, StoreModel } from '../libs/appFlux';

/** A start leads to the first page, then goes on beside it until all log-ins have been tried. */
type StartupStage = 'splashScreen' | 'firstPage' | 'over';

type StartupState = {
  started: boolean;
  stage: StartupStage;
  /** Begins with 1, so that the progress is full only when the start is complete. */
  totalSteps: number;
  currentStep: number;
  currentDescription: string;
  /** Whether it is settled in which language the application speaks. */
  retrievedLanguage: boolean;
  /** The web services that have listed their recorders, or failed to. */
  completeServices: readonly KZWEB2.Service[];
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
      stage: 'splashScreen',
      totalSteps: 1,
      currentStep: 0,
      currentDescription: '',
      retrievedLanguage: false,
      completeServices: [],
      completeServers: [],
      resetCount: 0,
    });
    this.bindListeners({
      onBeginStartup: StartupActions.beginStartup,
      onUpdateDescription: StartupActions.updateDescription,
      onAddSteps: StartupActions.addSteps,
      onIncrementCurrentStep: StartupActions.incrementCurrentStep,
      onCompleteStartup: StartupActions.completeStartup,
      onEndStartup: StartupActions.endStartup,
      onServiceStartupComplete: StartupActions.serviceStartupComplete,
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

  onCompleteStartup() {
    this.setState({
      stage: 'firstPage',
      currentStep: this.state.totalSteps,
      currentDescription: KZ._('Startup Complete'),
    });
  }

  onEndStartup() {
    this.setState({ stage: 'over' });
  }

  onServiceStartupComplete(service: KZWEB2.Service) {
    if (this.state.completeServices.includes(service)) return this.preventChange();
    this.setState({ completeServices: [...this.state.completeServices, service] });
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

  /** Whether the first page is there. Some web services and recorders may still be coming up for the first time. */
  static isComplete(): boolean {
    return StartupStore.getState().stage !== 'splashScreen';
  }

  /** Whether nothing is under way any more of which the start tells. */
  static isOver(): boolean {
    return StartupStore.getState().stage === 'over';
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

  static getCompletedServices(): readonly KZWEB2.Service[] {
    return StartupStore.getState().completeServices;
  }

  static getCompletedServers(): readonly KZWEB2.Server[] {
    return StartupStore.getState().completeServers;
  }
}

const StartupStore = appFlux.createStore(StartupStoreModel, 'StartupStore');
export default StartupStore;
