import type { Tell } from '../runSections';
import { measureCrowds } from './crowdFigures';
import { measureFirstPage } from './firstPageFigures';
import { measureIdling } from './idleFigures';
import { measureScripts } from './scriptFigures';
import { serveApplication } from './serveApplication';

/** Measures the application as it is shipped: how it starts, and how it rests. */
export async function measureStartFigures(tell: Tell): Promise<void> {
  const application = await serveApplication();
  try {
    await tell(measureFirstPage(application));
    await tell(measureCrowds(application));
    await tell(measureScripts(application));
    await tell(measureIdling(application));
  } finally {
    await application.close();
  }
}
