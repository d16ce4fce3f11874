import type { View } from '../arrangements';
import { grid } from '../layouts';
import { buildings, cameraAt, places } from './cameras';

/** Each is shown in a view, for all buildings. */
const rounds = ['Entrance', 'Delivery', 'Gate', 'Canteen'];

/** One for each building, and some for all. Clients take views of one name in one folder for the same, so each campus has its own. */
export function views(earlier: number): View[] {
  const ofBuildings = buildings.map((name, building) => ({
    name,
    layout: grid(4, 4),
    panels: places.slice(0, 16).map(([place]) => cameraAt(building, place)),
  }));
  const ofRounds = rounds.map((place) => ({
    name: `Every ${place}`,
    layout: grid(3, 2),
    panels: [...buildings.map((_, building) => cameraAt(building, place)), null],
  }));
  const folder = [`Campus ${earlier + 1}`];
  return [...ofBuildings, ...ofRounds].map((view, index) => ({ ...view, id: `${index + 1}`, folder }));
}
