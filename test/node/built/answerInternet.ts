import type { BrowserContext } from 'playwright';

/**
 * Answers in the place of every host but this machine, with what the update check and the statistics are content
 * with. Gives the addresses that are asked, as they come.
 */
export async function answerInternet(context: BrowserContext): Promise<readonly string[]> {
  const asked: string[] = [];
  await context.route(
    ({ hostname }) => hostname !== '127.0.0.1',
    (route) => {
      asked.push(route.request().url());
      return route.fulfill({ body: '24.9.0.0', headers: { 'Access-Control-Allow-Origin': '*' } });
    },
  );
  return asked;
}
