import { FIRST_SCREEN_LIMIT, type Weight, weighFirstScreens } from '../../test/node/built/firstScreen';
import type { Figure } from '../Figure';
import { Installation } from './Installation';
import type { Application } from './serveApplication';

const isPage = (source: string) => /\/pages\/.*Page\.tsx$/.test(source);

/** The splash screen, and the page after it. */
const OPENED_PAGES = 2;

/** What is fetched for the first screen: that of a newcomer, and that of a user with a web service. */
export function measureScripts({ url, sources }: Application): Promise<Figure[]> {
  const countPages = ({ scripts }: Weight) =>
    scripts.flatMap((script) => sources.get(script) ?? []).filter(isPage).length;
  return Installation.use({}, async (installation) => {
    const page = await (await installation.launch()).newPage();
    const { welcome, live } = await weighFirstScreens(page, url, installation.demo.url);
    return [
      {
        name: 'JavaScript of the first screen, compressed',
        value: Math.max(welcome.kilobytes, live.kilobytes),
        limit: FIRST_SCREEN_LIMIT,
        unit: 'KB',
        beside: `"Get Started" ${welcome.kilobytes.toFixed(1)} KB, "Live" ${live.kilobytes.toFixed(1)} KB`,
      },
      {
        name: 'pages that the first screen fetches without opening them',
        value: Math.max(countPages(welcome), countPages(live)) - OPENED_PAGES,
        limit: 0,
        unit: '',
      },
    ];
  });
}
