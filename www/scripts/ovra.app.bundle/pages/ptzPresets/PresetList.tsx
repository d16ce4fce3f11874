import type * as KZWEB2 from '../../../api-v2';
import CameraActions from '../../actions/CameraActions';
import { TextButton } from '../../common/buttons/TextButton';
import { DefaultEmptyList } from '../../common/list/DefaultEmptyList';
import { hideCount } from '../../common/list/hideCount';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { ListHeader } from '../../common/list/ListHeader';
import { useListState } from '../../common/list/listState';
import { LoadingItems } from '../../common/list/NoItems';
import { ListItems, ListTypes } from '../../libs/ListTypes';
import { RequestStatusTypes } from '../../libs/RequestStatusTypes';
import { sortItems } from '../../libs/SortUtils';
import { useStores } from '../../libs/useStores';
import { frequentPresets, recentPresets } from '../../stores/aggregators/ListSelectionUtils';
import CameraStore from '../../stores/CameraStore';
import type { Camera } from '../../types/Camera';
import { ptzTypes } from '../../types/PtzTypes';
import { PresetListItem, type PresetListItemProps } from './PresetListItem';

type PresetListProps = { id: string; camera?: Camera };

/** The stored positions of a camera. */
export function PresetList({ id, camera }: PresetListProps) {
  const { filterText, sort, selection } = useListState(id);
  const presets = useStores(() =>
    camera ? sortItems(selectPresets(camera, selection), ['name', 'id'], sort) : [],
  );
  const filtered = presets.filter((preset) => PresetListItem.containsText({ preset }, filterText));
  const header = (
    <ListHeader
      id={id}
      displayed={filtered.length}
      total={presets.length}
      texts={{
        filteredContent: KZ._('Displaying {0} of {1} presets.'),
        totalContent: KZ._('Displaying {0} presets.'),
        totalContentSingle: KZ._('Displaying {0} presets.'),
      }}
      selections={[ListItems.all, ListItems.recent, ListItems.frequent]}
    />
  );
  const items = camera
    ? filtered.map((preset): PresetRow => ({ key: `${preset.id}`, content: drawPreset, camera, preset }))
    : [];
  return <List id={id} header={header} items={items} noItems={<NoPresets camera={camera} />} />;
}

type PresetRow = ListEntry<PresetListItemProps>;
const drawPreset: PresetRow['content'] = ({ camera, preset }) => (
  <PresetListItem camera={camera} preset={preset} />
);

function selectPresets(camera: Camera, selection: string): KZWEB2.PtzPreset[] {
  if (selection === ListTypes.recent) return recentPresets(camera);
  if (selection === ListTypes.frequent) return frequentPresets(camera);
  return [...(CameraStore.getPtzPresets(camera) ?? [])];
}

/** Stands in place of the rows. Presets that were fetched earlier are still known when another request fails. */
function NoPresets({ camera }: { camera?: Camera }) {
  const { isKnown, hasFailed } = useStores(() => ({
    isKnown:
      !camera || camera.getPtzType() === ptzTypes.none || CameraStore.getPtzPresets(camera) !== undefined,
    hasFailed: camera && CameraStore.getPtzPresetsStatus(camera) === RequestStatusTypes.failed,
  }));
  if (isKnown) {
    return (
      <DefaultEmptyList
        header={KZ.N_('No Available Presets')}
        body={KZ.N_('There are no presets available for the current selection.')}
      />
    );
  }
  if (!hasFailed) return <LoadingItems />;
  return (
    <div ref={hideCount}>
      <DefaultEmptyList header={KZ.N_('Loading has failed')} body={KZ.N_('The presets could not be loaded.')}>
        <TextButton onTap={() => camera && CameraActions.getPtzPresets(camera)}>
          {KZ._('Try Again')}
        </TextButton>
      </DefaultEmptyList>
    </div>
  );
}
