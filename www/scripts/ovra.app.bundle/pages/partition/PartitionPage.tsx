import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import PartitionsPageStore from '../../stores/PartitionsPageStore';
import { SensorPage } from '../details/SensorPage';
import { SensorPlace } from '../details/SensorPlace';
import { PartitionSensorsList } from './PartitionSensorsList';

const MISSING = { title: KZ.N_('Partition'), text: KZ.N_('This partition is not available') };

/** A partition, with the cameras around it and its zones. */
export const PartitionPage = () => (
  <SensorPage
    pageName="partition-page"
    panelGroupId={PanelGroupTypes.partitionAssociations}
    getSensor={PartitionsPageStore.getTargetPartition}
    missing={MISSING}
  >
    {(partition) => (
      <>
        <SensorPlace sensor={partition} />
        <PartitionSensorsList partition={partition} />
      </>
    )}
  </SensorPage>
);
