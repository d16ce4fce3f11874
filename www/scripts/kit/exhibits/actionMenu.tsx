/*
 * Shows the corner menu, the list of actions and the icon of an action. Each `AudioMenu` keeps its
 * own device and its own two flags, so disconnecting in one sample leaves the other as it is.
 * Whether sound is being sent is not kept here: a press and its release go out through
 * `HostDeviceActions`, and `transmission` reads the answer from `HostDeviceStore`.
 */
import { useState } from 'react';
import HostDeviceActions from '../../ovra.app.bundle/actions/HostDeviceActions';
import { Icons } from '../../ovra.app.bundle/common/icons/Icons';
import { ActionMenu } from '../../ovra.app.bundle/overlays/actionmenu/ActionMenu';
import { ActionMenuItem } from '../../ovra.app.bundle/overlays/actionmenu/ActionMenuItem';
import { ActionMenuItemIcon } from '../../ovra.app.bundle/overlays/actionmenu/ActionMenuItemIcon';
import { ListMenu } from '../../ovra.app.bundle/overlays/actionmenu/ListMenu';
import HostDeviceStore from '../../ovra.app.bundle/stores/HostDeviceStore';
import { awkwardTexts } from '../awkwardTexts';
import type { Exhibit } from '../Exhibit';
import { Opener } from '../Opener';
import { Sample } from '../Sample';
import { Samples } from '../Samples';
import { createAudioDevice } from '../sampleSite';
import styles from './actionMenu.module.css';

/**
 * Handed to the item as a function, so that each call reads the store anew; a text worked out
 * while drawing would stay as it was. The question names no device, so both audio menus get the
 * same answer.
 */
const transmission = () => (HostDeviceStore.getAudioCaptureActive() ? 'Transmitting' : '');

/** What the live page offers while somebody listens and talks. Each thing that is disconnected goes. */
function AudioMenu({ name, color }: { name: string; color?: number }) {
  // The initial function keeps one device for as long as the menu is mounted. Made anew at each
  // drawing, the device of `onPressUp` could be another than that of `onPress`. A later change of
  // `name` doesn't reach it.
  const [device] = useState(() => createAudioDevice(name, {}));
  const [isListening, setListening] = useState(true);
  // One flag for two items: "Disconnect Microphone" takes "Press to talk" away along with itself.
  // Nothing here sets either flag back to true, so the items return only when the menu is mounted
  // again, as after a visit to another exhibit.
  const [isTalking, setTalking] = useState(true);
  return (
    <div className={styles.video}>
      <ActionMenu display color={color}>
        {isListening && (
          <ActionMenuItem
            id="listen"
            icon={<ActionMenuItemIcon icon={Icons.disconnectAudio} />}
            title="Disconnect Audio"
            content={name}
            onTap={() => setListening(false)}
          />
        )}
        {isTalking && (
          <ActionMenuItem
            id="talk"
            icon={<ActionMenuItemIcon icon={Icons.mic} />}
            title="Press to talk"
            content={name}
            status={transmission}
            onPress={() => HostDeviceActions.audioCaptureActive({ device, isActive: true })}
            onPressUp={() => HostDeviceActions.audioCaptureActive({ device, isActive: false })}
          />
        )}
        {isTalking && (
          <ActionMenuItem
            id="stop"
            icon={<ActionMenuItemIcon icon={Icons.disconnectMic} />}
            title="Disconnect Microphone"
            content={name}
            onTap={() => setTalking(false)}
          />
        )}
      </ActionMenu>
    </div>
  );
}

/** More than the ring has room for. */
const ManyActions = () => (
  <div className={styles.video}>
    <ActionMenu display>
      {Array.from({ length: 9 }, (_, index) => `Action ${index + 1}`).map((title) => (
        <ActionMenuItem
          key={title}
          id={title}
          icon={<ActionMenuItemIcon icon={Icons.link} />}
          title={title}
        />
      ))}
    </ActionMenu>
  </div>
);

/**
 * `ListMenu` is put in an `Opener` and so is mounted only after a tap. In the last group the
 * state's name becomes the name of a prop: `on` gives `{ on: true }`, so each icon has exactly one
 * of the four set.
 */
const Show = () => (
  <>
    <Samples title="Corner menu">
      <Sample name="Sound of a panel group">
        <AudioMenu name="Gate Intercom" />
      </Sample>
      <Sample name="More actions than there is room for">
        <ManyActions />
      </Sample>
      <Sample name="Another colour, a long name">
        <AudioMenu name={awkwardTexts.long} color={0x0b7a2f} />
      </Sample>
    </Samples>
    <Samples title="List of actions">
      <Sample name="Without any">
        <Opener>{(close) => <ListMenu onDismiss={close} />}</Opener>
      </Sample>
    </Samples>
    <Samples title="Icon of an action">
      {(['present', 'on', 'alerted', 'alarmed'] as const).map((state) => (
        <Sample key={state} name={state} on="video">
          <ActionMenuItemIcon icon={Icons.mic} {...{ [state]: true }} />
        </Sample>
      ))}
    </Samples>
  </>
);

export default { title: 'Corner menu', Show } satisfies Exhibit;
