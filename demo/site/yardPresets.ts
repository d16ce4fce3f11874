import type { Preset } from '../ptzCommands';

/** Where a mechanical camera in front of the scene "yard" finds what the names say. */
export const yardPresets: Preset[] = [
  { name: 'Containers', pan: -11, tilt: 6, zoom: 1.6 },
  { name: 'Weighbridge', pan: 80, tilt: 3, zoom: 1.5 },
];
