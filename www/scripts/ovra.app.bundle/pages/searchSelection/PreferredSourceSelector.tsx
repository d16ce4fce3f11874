import PanelActions from '../../actions/PanelActions';
import { Button } from '../../common/buttons/Button';
import { useStores } from '../../libs/useStores';
import CameraStore from '../../stores/CameraStore';
import PanelStore from '../../stores/PanelStore';
import SearchSelectionStore from '../../stores/SearchSelectionStore';
import { type Camera, recorderCameraOf } from '../../types/Camera';
import { type CameraSourceType, CameraSourceTypes } from '../../types/CameraSourceTypes';
import { isCamera, type SearchItem } from '../../types/SearchItem';
import styles from './PreferredSourceSelector.module.css';

const { nvr, cloudArchive } = CameraSourceTypes;

/** Lets the user say which recording is played where both the recorder and a cloud archive have one. */
export function PreferredSourceSelector() {
  const { display, disabled, preferred } = useStores(() => {
    const available = new Set(CameraStore.getCameras().flatMap(typesOf));
    const [selected, ...others] = new Set(SearchSelectionStore.getItems().flatMap(searchedTypesOf));
    const canChoose = others.length > 0;
    return {
      display: available.size > 1,
      disabled: !canChoose,
      preferred: canChoose || !selected ? PanelStore.getPreferredSource() : selected,
    };
  });
  if (!display) return null;

  const drawButton = (type: CameraSourceType, name: string) => (
    <Button
      className={styles.choice}
      aria-pressed={type === preferred}
      disabled={disabled}
      onTap={() => type !== preferred && PanelActions.setPreferredSource(type)}
    >
      {name}
    </Button>
  );
  return (
    <fieldset className={styles.selector} data-disabled={disabled || undefined}>
      <legend className={styles.name}>{KZ._('Preferred Source')}</legend>
      <div className={styles.choices}>
        {drawButton(nvr, KZ._('Server'))}
        {drawButton(cloudArchive, KZ._('Cloud'))}
      </div>
    </fieldset>
  );
}

/** The kinds of sources from which a camera can be played. */
const typesOf = ({ sourceType, children }: Camera): readonly CameraSourceType[] => [
  sourceType,
  ...children.map((child) => child.sourceType),
];

/** The copies of a recorder to which its web service logs in by itself are not searched, so they don't count. */
function searchedTypesOf(item: SearchItem): readonly CameraSourceType[] {
  if (!isCamera(item)) return [];
  return recorderCameraOf(item)?.server.isPassthroughServer() ? [item.sourceType] : typesOf(item);
}
