import { useEffect } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import { createServiceSteps } from '../../monitors/startup/bringUpService';
import { runSteps } from '../../monitors/startup/runSteps';
import { ServiceInitializer } from '../../monitors/startup/ServiceInitializer';
import ServerStore from '../../stores/ServerStore';
import { SequenceProcessingQueue } from '../../utils/SequenceProcessingQueue';

type ServiceConnectionProps = { service: KZWEB2.Service };

/**
 * Keeps a web service connected while it is mounted, also one whose recorders are all switched off: on this page
 * they can be switched on. Draws nothing.
 */
export function ServiceConnection({ service }: ServiceConnectionProps) {
  useEffect(() => {
    if (!ServerStore.checkMinServerEnabled(service.slug)) return listRecorders(service);
  }, [service]);
  return <ServiceInitializer service={service} />;
}

function listRecorders(service: KZWEB2.Service): () => void {
  const queue = new SequenceProcessingQueue();
  queue.enqueue(createServiceSteps(service));
  return runSteps(queue, service);
}
