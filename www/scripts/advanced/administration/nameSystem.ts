import { subscribe } from '../core/bus';
import type { ConfigPage } from './ConfigPage';

/** Says in the title line of a page which system it is about. */
export function nameSystem(page: ConfigPage): void {
  const place = page.container.querySelector('.ofSystem');
  const draw = () => {
    const name = page.system?.server.name ?? '';
    if (place && place.textContent !== name) place.textContent = name;
  };
  page.whileShown((until) => {
    draw();
    subscribe('systemNameChanged', draw, until);
  });
}
