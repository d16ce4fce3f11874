/*
 * Opens each kind of dialog from a button, in two ways. Dialogs drawn here sit inside an Opener,
 * which hands its child a close function; that function goes to the buttons, the lines and
 * onRequestClose, so each way out ends in the same call. Message dialogs are not drawn here at
 * all: their data goes to ApplicationActions.showMessageDialog. No answer is stored, so a sample
 * can be opened again with the same content.
 */
import { type ReactNode, useState } from 'react';
import ApplicationActions from '../../ovra.app.bundle/actions/ApplicationActions';
import { TextButton } from '../../ovra.app.bundle/common/buttons/TextButton';
import { AlertDialog } from '../../ovra.app.bundle/common/components/AlertDialog';
import { ContextMenuItem } from '../../ovra.app.bundle/common/components/ContextMenuItem';
import { Dialog } from '../../ovra.app.bundle/common/components/Dialog';
import { DialogLine } from '../../ovra.app.bundle/common/components/DialogLine';
import { DropdownMenu } from '../../ovra.app.bundle/common/components/menus/DropdownMenu';
import { MenuItem } from '../../ovra.app.bundle/common/components/menus/MenuItem';
import { Select } from '../../ovra.app.bundle/common/components/menus/Select';
import { TextInput } from '../../ovra.app.bundle/common/inputs/TextInput';
import { type MessageDialogData, MessageDialogTypes } from '../../ovra.app.bundle/types/MessageDialog';
import { AwkwardSamples } from '../AwkwardSamples';
import { awkwardTexts } from '../awkwardTexts';
import type { Exhibit } from '../Exhibit';
import { Opener } from '../Opener';
import { Sample } from '../Sample';
import { Samples } from '../Samples';

/**
 * onClose serves both buttons as well as onRequestClose, so OK and Cancel do the same here.
 * Without a title, undefined is passed on to Dialog.
 */
type ClosableProps = { title?: string; children: ReactNode; onClose: () => void };

/** Closes by its button, a tap outside, the back button and Escape. */
const Closable = ({ title, children, onClose }: ClosableProps) => (
  <Dialog
    title={title}
    onRequestClose={onClose}
    buttons={() => (
      <>
        <TextButton onTap={onClose}>Cancel</TextButton>
        <TextButton onTap={onClose}>OK</TextButton>
      </>
    )}
  >
    {children}
  </Dialog>
);

/**
 * Runs from "Camera 1" to "Camera 40", as index 0 is shown as 1. The names also serve as React
 * keys in the long dialog, so they must stay distinct.
 */
const CAMERAS = Array.from({ length: 40 }, (_, index) => `Camera ${index + 1}`);
/**
 * Key and display are the same word, so the state in Fields can hold the key and still be
 * readable. A starting value there has to be one of these keys.
 */
const ORDERS = ['Start', 'End', 'Duration', 'Type'].map((display) => ({ key: display, display }));

/**
 * Content for the dialog with fields and menus. Name and Sort are controlled from here, while
 * Address is given neither value nor onChange and the menu rows have no action, so what happens in
 * those two does not reach this state.
 */
function Fields() {
  const [text, setText] = useState('Loading Dock');
  const [order, setOrder] = useState('Start');
  return (
    <div style={{ display: 'grid', gap: 24, paddingBottom: 8 }}>
      <TextInput label="Name" value={text} onChange={setText} />
      <Select label="Sort" selections={ORDERS} value={order} onChange={setOrder} />
      <TextInput label="Address" helperText="As the web service knows it." />
      <DropdownMenu button={<TextButton>Bypass for…</TextButton>}>
        <MenuItem>10 minutes</MenuItem>
        <MenuItem>1 hour</MenuItem>
      </DropdownMenu>
    </div>
  );
}

/**
 * The key is both the name of the sample and its React key, and the samples appear in the order
 * written here. The custom button texts go together with the type CUSTOM. The entries are built
 * once and the same object is passed at each tap, so nothing should change them.
 */
const MESSAGES: Record<string, MessageDialogData> = {
  OK: { message: 'The view has been saved.' },
  'OK and Cancel': { message: 'Delete the web service "Northgate"?', type: MessageDialogTypes.OK_CANCEL },
  'Yes and No': {
    message: 'Leave without saving?\n\nWhat you have changed is lost.',
    type: MessageDialogTypes.YES_NO,
  },
  'Own texts': {
    message: 'The recorder already has a view with this name.',
    type: MessageDialogTypes.CUSTOM,
    customCancelButtonText: 'Choose another name',
    customOkButtonText: 'Replace it',
  },
  'One after another': {
    message: 'The first message.',
    // Wrapped in a function so that the second message is asked for when the first is answered,
    // not while this table is being built. The second has no onOK of its own, which ends the chain
    // after two.
    onOK: () =>
      ApplicationActions.showMessageDialog({ message: 'The answer has brought up the second one.' }),
  },
};

/**
 * In the dialog over another, the second Opener is a child of the first dialog and brings its own
 * closeSecond. Passing the outer close there instead would make the buttons of the second dialog
 * close the first. Lines without onTap and lines with onTap but disabled are both shown, because
 * they are different cases: one has nothing to do, the other may not do it.
 */
const Show = () => (
  <>
    <Samples title="Dialog">
      <Sample name="Lines to choose from">
        <Opener>
          {(close) => (
            <Dialog
              title="Prevent Sleep"
              onRequestClose={close}
              buttons={() => <TextButton onTap={close}>Cancel</TextButton>}
            >
              <DialogLine onTap={close}>Never</DialogLine>
              <DialogLine onTap={close}>When playing video</DialogLine>
              <DialogLine onTap={close} disabled>
                Always
              </DialogLine>
              <DialogLine>A line that only informs</DialogLine>
            </Dialog>
          )}
        </Opener>
      </Sample>
      <Sample name="Context menu">
        <Opener>
          {(close) => (
            <Dialog onRequestClose={close}>
              <ContextMenuItem content="Focus" onTap={close} />
              <ContextMenuItem content="Search" onTap={close} />
              <ContextMenuItem content="Pan, tilt and zoom" onTap={close} disabled />
              <ContextMenuItem content={awkwardTexts.long} onTap={close} />
              <ContextMenuItem content={awkwardTexts.rightToLeft.repeat(3)} onTap={close} />
              <ContextMenuItem content={awkwardTexts.markup} onTap={close} />
            </Dialog>
          )}
        </Opener>
      </Sample>
      <Sample name="Longer than the window">
        <Opener>
          {(close) => (
            <Closable title={awkwardTexts.long} onClose={close}>
              {CAMERAS.map((camera) => (
                <DialogLine key={camera} onTap={close}>
                  {camera}
                </DialogLine>
              ))}
            </Closable>
          )}
        </Opener>
      </Sample>
      <Sample name="With fields and menus">
        <Opener>
          {(close) => (
            <Closable title="Edit Camera" onClose={close}>
              <Fields />
            </Closable>
          )}
        </Opener>
      </Sample>
      <Sample name="Over another dialog">
        <Opener>
          {(close) => (
            <Closable title="First" onClose={close}>
              <Opener name="Open the second">
                {(closeSecond) => (
                  <Closable title="Second" onClose={closeSecond}>
                    Escape closes this one only.
                  </Closable>
                )}
              </Opener>
            </Closable>
          )}
        </Opener>
      </Sample>
      <AwkwardSamples>
        {(text) => (
          <Opener>
            {(close) => (
              <Closable title={text} onClose={close}>
                {text}
              </Closable>
            )}
          </Opener>
        )}
      </AwkwardSamples>
    </Samples>
    <Samples title="Alert dialog">
      <Sample name="A message">
        <Opener>
          {(close) => <AlertDialog onDismiss={close}>The password is not correct.</AlertDialog>}
        </Opener>
      </Sample>
    </Samples>
    <Samples title="Message dialog">
      {Object.entries(MESSAGES).map(([name, message]) => (
        <Sample key={name} name={name}>
          <TextButton onTap={() => ApplicationActions.showMessageDialog(message)}>Open</TextButton>
        </Sample>
      ))}
    </Samples>
  </>
);

/**
 * The satisfies check makes the compiler compare this object with Exhibit without widening its
 * type to it.
 */
export default { title: 'Dialogs', Show } satisfies Exhibit;
