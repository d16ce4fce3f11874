/*
 * Draws one kind of floating layer at a time into a root of its own and takes it away again, as
 * often as the caller asks. The names come from the same record that holds the layers, so each can
 * be passed back to open its layer. Every drawing is committed at once and then given two deferred
 * turns to settle, and both opening and closing wait for that.
 */
import { Moment } from '@brinmoor/recordings';
import type { ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { TextButton } from '../../www/scripts/ovra.app.bundle/common/buttons/TextButton';
import { Dialog } from '../../www/scripts/ovra.app.bundle/common/components/Dialog';
import { DateTimePickerDialog } from '../../www/scripts/ovra.app.bundle/common/components/dateTimePicker/DateTimePickerDialog';
import { Menu } from '../../www/scripts/ovra.app.bundle/common/components/menus/Menu';
import { MenuItem } from '../../www/scripts/ovra.app.bundle/common/components/menus/MenuItem';
import { SimpleMenu } from '../../www/scripts/ovra.app.bundle/common/components/menus/SimpleMenu';
import { SimpleMenuItem } from '../../www/scripts/ovra.app.bundle/common/components/menus/SimpleMenuItem';
import { Tether } from '../../www/scripts/ovra.app.bundle/common/components/menus/Tether';
import { TextInput } from '../../www/scripts/ovra.app.bundle/common/inputs/TextInput';
import { runLater } from '../../www/scripts/ovra.app.bundle/libs/flux/runLater';
import { ModalContainer } from '../../www/scripts/ovra.app.bundle/modals/ModalContainer';

/**
 * The layers' handlers do nothing, so a layer goes only when `openAndClose` draws null.
 */
const ignore = () => {};
const rows = ['10 minutes', '1 hour', 'Until it is closed'];

/** Everything that opens above a page. */
const layers: Record<string, ReactNode> = {
  dialog: (
    <Dialog
      title="Edit Camera"
      onRequestClose={ignore}
      buttons={() => <TextButton onTap={ignore}>OK</TextButton>}
    >
      <TextInput label="Name" value="Entrance" />
    </Dialog>
  ),
  'pop-up menu': (
    <SimpleMenu position="top-left" positionAutoAdjust onDismiss={ignore}>
      {rows.map((row) => (
        <SimpleMenuItem key={row} onTap={ignore}>
          {row}
        </SimpleMenuItem>
      ))}
    </SimpleMenu>
  ),
  'drop-down menu': (
    <Tether target={document.body} placement="bottom-end">
      <Menu onRequestClose={ignore}>
        {rows.map((row) => (
          <MenuItem key={row} onTap={ignore}>
            {row}
          </MenuItem>
        ))}
      </Menu>
    </Tether>
  ),
  'date-time picker': (
    <DateTimePickerDialog moment={new Moment(new Date(2026, 0, 1))} onChange={ignore} onDismiss={ignore} />
  ),
};

export const layerNames = Object.keys(layers);

const root = createRoot(document.body.appendChild(document.createElement('aside')));

/** Opens and closes a layer many times. */
export async function openAndClose(name: string, times: number): Promise<void> {
  for (let time = 0; time < times; time++) {
    await draw(layers[name]);
    // An unknown name gives undefined, which React draws as nothing without complaint. This check
    // turns that, or a layer that failed to open, into an error.
    if (!document.querySelector('[role="dialog"], [role="menu"]')) throw new Error(`There is no ${name}`);
    // Waiting here too lets the closing settle before the next round opens the layer anew.
    await draw(null);
  }
}

/** A pop-up menu comes and goes by deferred actions, and what floats finds its place after it has been drawn. */
async function draw(layer: ReactNode): Promise<void> {
  // Without `flushSync` React could put the drawing off, and the turns below might pass before the
  // layer is in the document.
  flushSync(() =>
    root.render(
      <>
        {layer}
        <ModalContainer />
      </>,
    ),
  );
  // The second turn is asked for only after the first has come.
  for (let turn = 0; turn < 2; turn++) await new Promise<void>((resolve) => runLater(resolve));
}
