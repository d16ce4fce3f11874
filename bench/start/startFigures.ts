import type { Figure } from '../Figure';
import { measureFirstPage } from './firstPageFigures';
import { measureIdling } from './idleFigures';
import { measureScripts } from './scriptFigures';
import { serveApplication } from './serveApplication';

/** Measures the application as it is shipped: how it starts, and how it rests. */
export async function measureStartFigures(): Promise<Figure[]> {
  const application = await serveApplication();
  try {
    return [
      ...(await measureFirstPage(application)),
      ...(await measureScripts(application)),
      ...(await measureIdling(application)),
    ];
  } finally {
    await application.close();
  }
}
