/*
 * Shows the input fields, switches and checkboxes in their usual, disabled and faulty states. The
 * inputs are controlled, so small owner components hold the value: a sample gives the starting
 * value, the owner keeps it in state and passes it down with a setter, and each edit comes back
 * through that setter. Minutes also judges its value on each render. The kinds of text field come
 * from the TextInputType list, so that group follows the list.
 */
import { useState } from 'react';
import { FormDescription } from '../../ovra.app.bundle/common/FormDescription';
import { Checkbox } from '../../ovra.app.bundle/common/inputs/Checkbox';
import { HelperText } from '../../ovra.app.bundle/common/inputs/HelperText';
import type { InputProps } from '../../ovra.app.bundle/common/inputs/Input';
import { NumberInput } from '../../ovra.app.bundle/common/inputs/NumberInput';
import { PasswordInput } from '../../ovra.app.bundle/common/inputs/PasswordInput';
import { RevealableInput } from '../../ovra.app.bundle/common/inputs/RevealableInput';
import { TextInput } from '../../ovra.app.bundle/common/inputs/TextInput';
import { TextInputType } from '../../ovra.app.bundle/common/inputs/TextInputType';
import { Toggle } from '../../ovra.app.bundle/common/inputs/Toggle';
import { AwkwardSamples } from '../AwkwardSamples';
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';

/**
 * Partial, because the owners below supply label, value and onChange themselves; a sample names
 * just what differs.
 */
type FieldProps = Partial<InputProps> & { helperText?: string };

/** A field with an owner that takes every text. */
function Field({ value = '', ...others }: FieldProps) {
  // The given value is a starting point; later changes of the prop are ignored. In the line below,
  // label stands before the spread so that a sample can replace it, while value and onChange stand
  // after it so that the state stays in charge.
  const [text, setText] = useState(value);
  return <TextInput label="Name" {...others} value={text} onChange={setText} />;
}

/**
 * Built like Field, but around PasswordInput. With no value given it starts empty, which keeps the
 * input controlled from the first render.
 */
function Password({ value = '', ...others }: FieldProps) {
  const [password, setPassword] = useState(value);
  return <PasswordInput label="Password" {...others} value={password} onChange={setPassword} />;
}

function NewPassword() {
  // Starts filled, so that there is something to reveal at once.
  const [password, setPassword] = useState('correct horse');
  return <RevealableInput label="Password" value={password} onChange={setPassword} />;
}

/** Says itself what is wrong, as every page does. */
function Minutes({ value, disabled }: { value?: number; disabled?: boolean }) {
  // Holds what was entered as it is, number or text, and not a corrected number. Half-typed or
  // wrong input therefore stays in the field while the error is shown.
  const [text, setText] = useState<number | string | undefined>(value);
  // Asks whether the value is in range and negates that, because undefined or a word becomes NaN,
  // which fails every comparison. Testing for below 1 or above 60 would let NaN pass. So 1, 10 and
  // 60 are accepted, while 90, a word and a missing value are errors.
  const hasError = !(Number(text) >= 1 && Number(text) <= 60);
  return (
    <NumberInput
      label="Disconnect Time"
      min={1}
      max={60}
      units="minutes"
      value={text}
      onChange={setText}
      disabled={disabled}
      hasError={hasError}
      helperText={hasError ? 'Enter a number from 1 to 60.' : 'How long nothing may happen.'}
    />
  );
}

/**
 * The defaults also give the props their types, so both are optional booleans. The new state is
 * worked out here from the current one, as onToggle is used without an argument.
 */
function Switch({ isOn = false, disabled = false }) {
  const [checked, setChecked] = useState(isOn);
  return (
    <Toggle label="Connection" checked={checked} disabled={disabled} onToggle={() => setChecked(!checked)} />
  );
}

/**
 * Unlike Switch, this passes the setter itself to onTap, so the argument of onTap becomes the new
 * state. Wrapping it to flip the value here as well would undo the change.
 */
function Box({ label = 'Use Passthrough', isTicked = false, disabled = false }) {
  const [checked, setChecked] = useState(isTicked);
  return <Checkbox label={label} checked={checked} disabled={disabled} onTap={setChecked} />;
}

/**
 * Awkward texts are cut to 200 UTF-16 units where they serve as a checkbox label or helper text;
 * shorter ones stay whole. The field without a visible label gets an aria-label instead, which
 * reaches TextInput through the spread in Field.
 */
const Show = () => (
  <>
    <Samples title="Text">
      <Sample name="Empty">
        <Field />
      </Sample>
      <Sample name="Filled">
        <Field value="Loading Dock" />
      </Sample>
      <Sample name="With a helper text">
        <Field label="Address" type="url" helperText="Enter a URL or an IP address." />
      </Sample>
      <Sample name="With an error">
        <Field label="Address" value="https:/video" hasError helperText="This is no address." />
      </Sample>
      <Sample name="Disabled">
        <Field value="Loading Dock" disabled />
      </Sample>
      <Sample name="Disabled and empty">
        <Field disabled />
      </Sample>
      <Sample name="Without a label">
        <Field label="" aria-label="Name" value="Loading Dock" />
      </Sample>
      <Sample name="Helper text by itself">
        <HelperText description="Enter a URL or an IP address." />
      </Sample>
      <Sample name="Description of a form">
        <FormDescription>A port follows the address after a colon.</FormDescription>
      </Sample>
    </Samples>
    <Samples title="Passwords and numbers">
      <Sample name="Password">
        <Password />
      </Sample>
      <Sample name="Stored password">
        <Password value="correct horse" helperText="Leave it as it is to keep the password." />
      </Sample>
      <Sample name="Disabled">
        <Password value="correct horse" disabled />
      </Sample>
      <Sample name="Password that can be looked at">
        <NewPassword />
      </Sample>
      <Sample name="Number">
        <Minutes value={10} />
      </Sample>
      <Sample name="Number out of range">
        <Minutes value={90} />
      </Sample>
      <Sample name="Disabled">
        <Minutes value={10} disabled />
      </Sample>
    </Samples>
    <Samples title="Switches">
      <Sample name="Off">
        <Switch />
      </Sample>
      <Sample name="On">
        <Switch isOn />
      </Sample>
      <Sample name="Disabled, off">
        <Switch disabled />
      </Sample>
      <Sample name="Disabled, on">
        <Switch isOn disabled />
      </Sample>
    </Samples>
    <Samples title="Boxes to tick">
      <Sample name="Empty">
        <Box />
      </Sample>
      <Sample name="Ticked">
        <Box isTicked />
      </Sample>
      <Sample name="Disabled">
        <Box isTicked disabled />
      </Sample>
      <AwkwardSamples>{(text) => <Box label={text.slice(0, 200)} />}</AwkwardSamples>
    </Samples>
    <Samples title="Kinds, each with its own keyboard on a phone">
      {TextInputType.map((type) => (
        <Sample key={type} name={`Kind: ${type}`}>
          <Field type={type} />
        </Sample>
      ))}
    </Samples>
    <Samples title="Awkward texts">
      <AwkwardSamples>
        {(text) => <Field label={text} value={text} helperText={text.slice(0, 200)} />}
      </AwkwardSamples>
    </Samples>
  </>
);

export default { title: 'Fields and switches', Show } satisfies Exhibit;
