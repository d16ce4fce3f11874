import { measureBrowserClientFigures } from './advanced/browserClientFigures';
import { measureBrowserClientLiveFigures } from './advanced/live/liveFigures';
import { measureBrowserClientSearchFigures } from './advanced/search/searchFigures';
import { measureAging } from './aging/agingFigures';
import { measureClientFigures } from './client/clientFigures';
import { measureDemoFigures } from './demoFigures';
import { measureDoorFigures } from './doors/doorFigures';
import { measureEventFigures } from './events/eventFigures';
import { measureHealing } from './healing/healingFigures';
import { measureLargeSite } from './large/largeFigures';
import { measureListFigures } from './lists/listFigures';
import { measureLiveFigures } from './live/liveFigures';
import type { Section } from './runSections';
import { measureSearchFigures } from './search/searchFigures';
import { measureSettingsFigures } from './settings/settingsFigures';
import { measureSoundFigures } from './sound/soundFigures';
import { measureStartFigures } from './start/startFigures';
import { measureTourFigures } from './tours/tourFigures';
import { measureEnduranceFigures } from './video/enduranceFigures';
import { measureEngineFigures } from './video/engineFigures';
import { measureVideoFigures } from './video/videoFigures';

/** What `npm run bench` can measure, by the names on its command line. */
export const sections: Readonly<Record<string, Section>> = {
  client: measureClientFigures,
  browser: measureBrowserClientFigures,
  'browser-live': measureBrowserClientLiveFigures,
  'browser-search': measureBrowserClientSearchFigures,
  start: measureStartFigures,
  lists: measureListFigures,
  large: measureLargeSite,
  live: measureLiveFigures,
  search: measureSearchFigures,
  settings: measureSettingsFigures,
  sound: measureSoundFigures,
  tours: measureTourFigures,
  doors: measureDoorFigures,
  events: measureEventFigures,
  healing: measureHealing,
  aging: measureAging,
  demo: measureDemoFigures,
  video: measureVideoFigures,
  engines: measureEngineFigures,
  endurance: measureEnduranceFigures,
};
