/** What works in configuration mode alone. It loads in one piece when that mode is first entered. */
export { SystemsPanel } from './SystemsPanel';
export { ConfigTree } from './tree/ConfigTree';
