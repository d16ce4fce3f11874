import type { Preset } from '../ptzCommands';

/** Where a mechanical camera in front of the scene "yard" finds what the names say. */
export const yardPresets: Preset[] = [
  { name: 'Containers', pan: -14, tilt: 5, zoom: 2 },
  { name: 'Weighbridge', pan: 72, tilt: 4, zoom: 1.6 },
];
