import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { ErrorBoundary } from './common/ErrorBoundary';
import { GlobalDialogContainer } from './GlobalDialogContainer';
import { DeviceUtils } from './libs/DeviceUtils';
import { OemContent } from './libs/OemContent';
import { ModalContainer } from './modals/ModalContainer';
import { findWebService } from './pages/overview/findWebService';
import { OverviewPage } from './pages/overview/OverviewPage';
import { Logger } from './utils/Logger';
import { openStorage } from './utils/storage/openStorage';

/** What nobody catches would else reach the console alone, and not the log that a user sends to the support. */
function logUncaughtErrors(): void {
  window.addEventListener('error', ({ error, message }) => Logger.error('uncaught', error ?? message));
  window.addEventListener('unhandledrejection', ({ reason }) => Logger.error('uncaught', reason));
}

/** Brings back what earlier runs have kept, then draws the application. */
export async function startApp(): Promise<void> {
  logUncaughtErrors();
  Logger.info('start', OemContent.version, DeviceUtils.getDeviceTypeName(), DeviceUtils.getVersionString());
  await openStorage();

  const container = document.getElementById('root');
  if (!container) throw new Error('The page has no element for the application.');
  const named = new URLSearchParams(location.search).getAll('service');
  const services = new Set((named.length > 0 ? named : [OemContent.demo.url]).map(findWebService));
  createRoot(container).render(
    <StrictMode>
      <ErrorBoundary>
        <OverviewPage services={[...services]} />
        <GlobalDialogContainer />
        <ModalContainer />
      </ErrorBoundary>
    </StrictMode>,
  );
}
