import { type ReactNode, useState } from 'react';
import * as KZWEB2 from '../../../api-v2';
import { useUpdates } from '../../common/integrations/useUpdates';
import { DefaultEmptyList } from '../../common/list/DefaultEmptyList';
import { useStores } from '../../libs/useStores';
import type { AssociationTarget } from '../../panels/findAssociatedCameras';
import { hasNamesake } from '../../stores/aggregators/SecurityIntegrations';
import { getDeviceSensorKey } from '../../types/StoreUtils';
import { DetailsPage } from './DetailsPage';

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

type SensorPageProps = {
  pageName: string;
  panelGroupId: string;
  /** Gives what the page tells of, for as long as its device lists it. */
  getSensor: () => Sensor | undefined;
  /** For when there is none: the title, and what is said in place of the content. Both untranslated. */
  missing: { title: string; text: string };
  children: (sensor: Sensor) => ReactNode;
};

/** A page about a door, a partition or a zone, with the cameras around it and around what it contains. */
export function SensorPage({ getSensor, missing, children, ...page }: SensorPageProps) {
  const { sensor, name, target } = useStores(() => {
    const listed = getSensor();
    return { sensor: listed, name: listed?.name, target: listed && getTarget(listed) };
  });
  useUpdates(useLast(sensor));
  return (
    <DetailsPage {...page} title={name ?? KZ._(missing.title)} target={target}>
      {sensor ? (
        // What belongs to one sensor mustn't go on for the next.
        <div key={getDeviceSensorKey(sensor)}>{children(sensor)}</div>
      ) : (
        <DefaultEmptyList
          header={missing.text}
          body={KZ.N_('It may have been removed, or its server or device is switched off.')}
        />
      )}
    </DetailsPage>
  );
}

function getTarget({ device, id, inputs }: Sensor): AssociationTarget {
  const ids = [id, ...inputs];
  return {
    server: device.server,
    types: [KZWEB2.associationType.securityIntegrations],
    ids,
    ambiguousIds: ids.filter((each) => hasNamesake({ device, id: each })),
  };
}

/** Goes on with a sensor that is listed no longer: whoever stops asking would never hear of its return. */
function useLast(sensor: Sensor | undefined): readonly Sensor[] {
  const [last, setLast] = useState(sensor);
  if (sensor && sensor !== last) setLast(sensor);
  const asked = sensor ?? last;
  return asked ? [asked] : [];
}
