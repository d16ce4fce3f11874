import type { Page } from 'playwright';

/**
 * Gives a page a browser that never asks again for a script that has failed once, as most in use do: only another address
 * helps, or a reload.
 */
export async function refuseFailedScripts(page: Page): Promise<void> {
  const failed = new Set<string>();
  page.on('request', (request) => {
    const isReload = request.isNavigationRequest() && request.frame() === page.mainFrame();
    if (isReload) failed.clear();
  });
  page.on('requestfailed', (request) => {
    // What a page was still loading when it was left hasn't failed. This is told only after the next one has begun.
    const isLeft = request.failure()?.errorText === 'net::ERR_ABORTED';
    if (request.resourceType() === 'script' && !isLeft) failed.add(request.url());
  });
  page.on('response', (response) => {
    if (response.request().resourceType() === 'script' && !response.ok()) failed.add(response.url());
  });
  await page.route(
    ({ href }) => failed.has(href),
    (route) => (route.request().resourceType() === 'script' ? route.abort() : route.fallback()),
  );
}
