/*
 * Shows the radio button, checkbox and busy signs, and then each entry of Icons on three
 * backgrounds: page, bar and video. The grid is built from the Icons object itself, so an icon
 * added there appears here without a change, under its property name. Nothing here has state;
 * marks that are chosen are simply drawn with selected set.
 */
import { BusySpinner } from '../../ovra.app.bundle/common/icons/BusySpinner';
import { CheckboxIcon } from '../../ovra.app.bundle/common/icons/CheckboxIcon';
import { Icon } from '../../ovra.app.bundle/common/icons/Icon';
import { Icons } from '../../ovra.app.bundle/common/icons/Icons';
import { RadioButtonIcon } from '../../ovra.app.bundle/common/icons/RadioButtonIcon';
import { Rotator } from '../../ovra.app.bundle/common/icons/Rotator';
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';
import styles from './icons.module.css';

/** Every icon on all that it may stand on. */
const AllIcons = () => (
  <ul className={styles.icons}>
    {Object.entries(Icons).map(([name, icon]) => (
      <li key={name}>
        <span className={styles.page}>
          <Icon icon={icon} />
        </span>
        <span className={styles.bar}>
          <Icon icon={icon} />
        </span>
        <span className={styles.video}>
          <Icon icon={icon} />
        </span>
        <p>{name}</p>
      </li>
    ))}
  </ul>
);

/**
 * The number in the last heading is counted from the same object that fills the grid, so the two
 * agree. Signs that can lie over a picture are repeated with on="video", which makes a poor
 * contrast visible there. Size is changed from outside, by a class for the spinner and by a font
 * size for the icon.
 */
const Show = () => (
  <>
    <Samples title="Marks and signs of work">
      <Sample name="Not chosen">
        <RadioButtonIcon />
      </Sample>
      <Sample name="Chosen">
        <RadioButtonIcon selected />
      </Sample>
      <Sample name="Boxes">
        <CheckboxIcon />
        <CheckboxIcon selected />
      </Sample>
      <Sample name="Boxes on video" on="video">
        <CheckboxIcon />
        <CheckboxIcon selected />
      </Sample>
      <Sample name="Rotator">
        <Rotator>
          <Icon icon={Icons.refresh} />
        </Rotator>
      </Sample>
      <Sample name="Rotator on video" on="video">
        <Rotator>
          <Icon icon={Icons.refresh} />
        </Rotator>
      </Sample>
      <Sample name="BusySpinner">
        <BusySpinner />
      </Sample>
      <Sample name="BusySpinner in a row">
        <BusySpinner className={styles.small} />
      </Sample>
      <Sample name="Another size">
        <Icon icon={Icons.videoNone} style={{ fontSize: 64 }} />
      </Sample>
    </Samples>
    <Samples title={`All ${Object.keys(Icons).length} icons`}>
      <AllIcons />
    </Samples>
  </>
);

export default { title: 'Icons', Show } satisfies Exhibit;
