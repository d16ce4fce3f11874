/*
 * Fills the shared sensor page with the zone that PartitionsPageStore holds as its target, and
 * supplies the texts for when there is none.
 */
import type * as KZWEB2 from '../../../api-v2';
import { ZoneActions } from '../../common/integrations/ZoneActions';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import PartitionsPageStore from '../../stores/PartitionsPageStore';
import { getDeviceSensorKey } from '../../types/StoreUtils';
import { SensorPage } from '../details/SensorPage';
import { SensorPlace } from '../details/SensorPlace';
import { SensorRow } from '../details/SensorRow';

type ZoneRow = ListEntry<{ sensor: KZWEB2.SecurityIntegrationsDeviceSensor }>;

const MISSING = { title: KZ.N_('Zone'), text: KZ.N_('This zone is not available') };

/** A zone, with the cameras around it. */
export const ZonePage = () => (
  <SensorPage
    pageName="zone-page"
    panelGroupId={PanelGroupTypes.zoneAssociations}
    getSensor={PartitionsPageStore.getTargetZone}
    missing={MISSING}
  >
    {(zone) => (
      <>
        <SensorPlace sensor={zone} />
        <List id="zone-action-list" items={[toRow(zone)]} />
      </>
    )}
  </SensorPage>
);

/**
 * Wraps the zone as the only entry of a list, keyed by the sensor so that another zone gets a row
 * of its own.
 */
const toRow = (zone: ZoneRow['sensor']): ZoneRow => ({
  key: getDeviceSensorKey(zone),
  content: drawZone,
  sensor: zone,
});

/**
 * Gets the whole entry back from the list and reads the zone from it. Being defined outside the
 * component, it stays the same function from one render to the next.
 */
const drawZone: ZoneRow['content'] = ({ sensor }) => (
  <SensorRow sensor={sensor} actions={<ZoneActions zone={sensor} />} />
);
