import { depot } from './site/depot';
import { cameraIds } from './site/depot/cameras';
import type { Steering } from './steering';

/** Milliseconds. */
const OUTAGES = { every: 120_000, last: 20_000 };

/** Lets the camera "Roof Stair" lose its signal now and then, so that whoever tries the depot sees that, too. */
export function startOutages(service: Pick<Steering, 'setCameraStatus'>): void {
  const { id } = depot();
  const report = (loss: boolean) => service.setCameraStatus(id, cameraIds.roofStair, { loss });
  const lose = () => {
    report(true);
    setTimeout(report, OUTAGES.last, false).unref();
  };
  setInterval(lose, OUTAGES.every).unref();
}
