/*
 * Shows a single item in each of its looks, and the whole bar at each edge of a panel. The looks
 * are plain data given to `ItemGlyph`. The bars take a longer way: their association refers to
 * devices by id, and `Show` announces these devices through `ServerActions` under the same
 * `server`.
 */
import { useEffect } from 'react';
import * as KZWEB2 from '../../api-v2';
import ServerActions from '../../ovra.app.bundle/actions/ServerActions';
import { Icons } from '../../ovra.app.bundle/common/icons/Icons';
import { AssociationArea } from '../../ovra.app.bundle/overlays/association/AssociationArea';
import type { ItemLook } from '../../ovra.app.bundle/overlays/association/barItems';
import { FocusBar } from '../../ovra.app.bundle/overlays/association/FocusBar';
import { ItemGlyph } from '../../ovra.app.bundle/overlays/association/ItemGlyph';
import { awkwardTexts } from '../awkwardTexts';
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';
import { createAudioDevice, server } from '../sampleSite';
import styles from './associationBar.module.css';

const { audioInput } = KZWEB2.associationType;
/**
 * Takes out the two values that name no edge. What remains is drawn one by one, with its key in
 * the name of the sample.
 */
const { none, unknown, ...edges } = KZWEB2.overlayPosition;

const names = ['Yard Microphone', 'Reception', 'Gate', ...Object.values(awkwardTexts)];
const devices = names.map((name) => createAudioDevice(name, {}));
/**
 * The place is the index in `names`: "Yard Microphone" has 0, "Gate" has 2, and the four awkward
 * texts have 3 to 6.
 */
const items = devices.map(({ id }, place) => new KZWEB2.AssociationItem(id, audioInput, place));

/**
 * The associations differ only in their position; they all share one `items` array.
 */
const createAssociation = (position: number) =>
  new KZWEB2.Association(
    server,
    null,
    '',
    items,
    KZWEB2.associationLabel.none,
    KZWEB2.overlayStyle.persistent,
    position,
    KZWEB2.fontColor.black,
  );

/**
 * The ground that each entry of `looks` is laid over, so an entry names only what differs.
 * "Alarmed" replaces the icon and adds a `mark`, while `isBusy` stays false.
 */
const calm: ItemLook = {
  name: '',
  icon: Icons.lock,
  state: '',
  isOld: false,
  isSending: false,
  isBusy: false,
  action: '',
};

const looks: Readonly<Record<string, Partial<ItemLook>>> = {
  Calm: {},
  'In use': { icon: Icons.disconnectAudio, mark: 'present' },
  On: { icon: Icons.toggleOn, mark: 'on' },
  Alerted: { icon: Icons.unlock, mark: 'alerted' },
  Alarmed: { icon: Icons.door, mark: 'alarmed' },
  'Of another time': { isOld: true },
  'Awaits an answer': { isSending: true },
};

function Show() {
  // Runs after the first drawing, so the bars are mounted before the devices are announced. The
  // empty list keeps it from being sent again at each drawing.
  useEffect(() => ServerActions.fetchAudioDevicesSuccess.defer(server, devices), []);
  return (
    <>
      <Samples title="Item over a picture">
        {Object.entries(looks).map(([name, look]) => (
          <Sample key={name} name={name} on="video">
            <ItemGlyph look={{ ...calm, ...look }} isRinged />
          </Sample>
        ))}
      </Samples>
      <Samples title="Association bar of a panel in focus">
        {Object.entries(edges).map(([edge, position]) => (
          <Sample key={edge} name={`At the ${edge}`} on="video" wide>
            <div className={styles.panel}>
              <AssociationArea
                bar={<FocusBar association={createAssociation(position)} panelGroup="kit" isLate={false} />}
              >
                {null}
              </AssociationArea>
            </div>
          </Sample>
        ))}
      </Samples>
    </>
  );
}

export default { title: 'Association bar', Show } satisfies Exhibit;
