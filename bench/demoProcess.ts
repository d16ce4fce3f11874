/** A demo web service in a process of its own, which tells its address and then, when asked, its processor time. */
import type { H264Trait } from '../demo/clips/h264Traits';
import { DemoService } from '../demo/DemoService';
import type { RecorderName } from '../demo/steering';

const [recorder = 'depot', ...h264] = process.argv.slice(2) as [RecorderName?, ...H264Trait[]];
const service = await DemoService.start({ recorders: [recorder], h264 });
process.on('message', () => {
  const { user, system } = process.cpuUsage();
  process.send?.((user + system) / 1e6);
});
process.send?.(service.url);
