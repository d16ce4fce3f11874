import { noop } from 'es-toolkit';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { App } from './App';
import { ErrorBoundary } from './common/ErrorBoundary';
import { followBrowserBack } from './host/browserBackButton';
import { DeviceUtils } from './libs/device/DeviceUtils';
import { Logger } from './libs/Logger';
import { OemContent } from './libs/OemContent';
import { startManagers } from './startManagers';
import { offerNewLogin } from './utils/offerNewLogin';
import { offerNewPage } from './utils/offerNewPage';
import { finishReset } from './utils/storage/finishReset';

export { followResets } from './utils/storage/followResets';

/** What nobody catches would else reach the console alone, and not the log that a user sends to the support. */
function logUncaughtErrors(): () => void {
  const onError = ({ error, message }: ErrorEvent) => Logger.error('uncaught', error ?? message);
  const onRejection = ({ reason }: PromiseRejectionEvent) => Logger.error('uncaught', reason);
  window.addEventListener('error', onError);
  window.addEventListener('unhandledrejection', onRejection);
  return () => {
    window.removeEventListener('error', onError);
    window.removeEventListener('unhandledrejection', onRejection);
  };
}

/** Brings back what earlier runs have kept, and runs the application until the returned function is called. */
export async function startApp(container: Element): Promise<() => void> {
  const stopLogging = logUncaughtErrors();
  await finishReset();
  Logger.info('start', OemContent.version, DeviceUtils.getDeviceTypeName(), DeviceUtils.getVersionString());
  if (DeviceUtils.isBrowser()) document.title = OemContent.productName; // a phone has no tab to name
  // Within another page, the history is that page's.
  const hasHistory = DeviceUtils.isBrowser() && window.top === window;
  const leaveBackButton = hasHistory ? followBrowserBack() : noop;
  const stopManagers = await startManagers();
  const stopOffering = offerNewPage();
  const stopOfferingLogin = DeviceUtils.isBrowser() ? offerNewLogin() : noop;

  const root = createRoot(container);
  root.render(
    <StrictMode>
      <ErrorBoundary>
        <App />
      </ErrorBoundary>
    </StrictMode>,
  );

  return () => {
    root.unmount();
    stopOfferingLogin();
    stopOffering();
    stopManagers();
    leaveBackButton();
    stopLogging();
  };
}
