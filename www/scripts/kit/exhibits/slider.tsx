/*
 * Shows the slider at its limits and inside its dialogs, with state that lives here so that each
 * movement can be seen outside the slider too. The plain samples write the current number next to
 * the slider. The dialog samples open from a button, and the function that Opener hands to its
 * child closes them again.
 */
import { useState } from 'react';
import { PageSectionSliderDialog } from '../../ovra.app.bundle/common/components/slider/PageSectionSliderDialog';
import { Slider } from '../../ovra.app.bundle/common/components/slider/Slider';
import { SliderDialog } from '../../ovra.app.bundle/common/components/slider/SliderDialog';
import { awkwardTexts } from '../awkwardTexts';
import type { Exhibit } from '../Exhibit';
import { Opener } from '../Opener';
import { Sample } from '../Sample';
import { Samples } from '../Samples';

type ShownSliderProps = { value: number; min?: number; max?: number; step?: number; showTooltip?: boolean };

/**
 * The value passed in is only where the slider starts: it seeds the state, and a later change of
 * the prop has no effect. Every update goes through setValue, and the number is written without
 * rounding, so an inexact fraction from a step such as 0.1 would be seen as it is.
 */
function ShownSlider({ value: start, min = 0, max = 100, step = 1, showTooltip }: ShownSliderProps) {
  const [value, setValue] = useState(start);
  return (
    <>
      <Slider {...{ min, max, step, showTooltip }} label="Speed" defaultValue={value} onUpdate={setValue} />
      {value}
    </>
  );
}

function SpeedDialog() {
  // The speed is kept outside the opener's child, so the button's text and the dialog's label
  // change together, and the value outlasts the closing of the dialog.
  const [speed, setSpeed] = useState(50);
  return (
    <Opener name={`Speed: ${speed}%`}>
      {(close) => (
        <PageSectionSliderDialog
          header="PTZ Control Speed"
          label={`${speed}%`}
          min={1}
          value={speed}
          onChange={setSpeed}
          onDismiss={close}
        />
      )}
    </Opener>
  );
}

/**
 * With the defaults of 0 to 100, the values 0 and 100 put the handle at either end. The range from
 * 1 to 10 leaves nine steps, and 0 to 1 by 0.1 leaves ten.
 */
const Show = () => (
  <>
    <Samples title="Slider">
      <Sample name="In the middle">
        <ShownSlider value={50} />
      </Sample>
      <Sample name="At the minimum">
        <ShownSlider value={0} />
      </Sample>
      <Sample name="At the maximum">
        <ShownSlider value={100} />
      </Sample>
      <Sample name="Few steps">
        <ShownSlider value={7} min={1} max={10} />
      </Sample>
      <Sample name="Small steps, with the value above the handle while it moves">
        <ShownSlider value={0.3} max={1} step={0.1} showTooltip />
      </Sample>
      <Sample name="In a page that is written from right to left">
        <div dir="rtl">
          <ShownSlider value={20} />
        </div>
      </Sample>
    </Samples>
    <Samples title="Dialog">
      <Sample name="With a label that follows the value">
        <SpeedDialog />
      </Sample>
      <Sample name="Without a label">
        <Opener>{(close) => <SliderDialog title="Image Quality" onDismiss={close} />}</Opener>
      </Sample>
      <Sample name="Long texts">
        <Opener>
          {(close) => (
            <SliderDialog title={awkwardTexts.long} label={awkwardTexts.endless} onDismiss={close} />
          )}
        </Opener>
      </Sample>
    </Samples>
  </>
);

export default { title: 'Slider', Show } satisfies Exhibit;
