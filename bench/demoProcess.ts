/** A demo web service in a process of its own, which tells its address and then, when asked, its processor time. */
import { DemoService } from '../demo/DemoService';
import type { RecorderName } from '../demo/steering';

const [recorder = 'depot'] = process.argv.slice(2) as RecorderName[];
const service = await DemoService.start({ recorders: [recorder] });
process.on('message', () => {
  const { user, system } = process.cpuUsage();
  process.send?.((user + system) / 1e6);
});
process.send?.(service.url);
