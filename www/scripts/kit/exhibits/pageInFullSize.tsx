/*
 * Puts a single Page with sixteen text inputs into an element of its own, with a cancel button
 * that leads back to the Page exhibit.
 */
import { Page } from '../../ovra.app.bundle/common/components/page/Page';
import { TextInput } from '../../ovra.app.bundle/common/inputs/TextInput';
import { CancelButton } from '../../ovra.app.bundle/header/CancelButton';
import { Toolbar } from '../../ovra.app.bundle/header/Toolbar';
import type { Exhibit } from '../Exhibit';
import styles from './page.module.css';

/**
 * Gives Field 1 to Field 16; the labels double as keys and so must differ.
 */
const FIELDS = Array.from({ length: 16 }, (_, index) => `Field ${index + 1}`);

/**
 * Changing the hash doesn't reload the document.
 */
const backToKit = () => {
  location.hash = 'Page';
};

/** To be tried on a phone: no field may lie hidden behind the keyboard. */
const Show = () => (
  <div className={styles.whole}>
    <Page
      header={<Toolbar left={[<CancelButton key="back" onTap={backToKit} />]} title="Page in full size" />}
    >
      <div className={styles.form}>
        {FIELDS.map((label) => (
          <TextInput key={label} label={label} />
        ))}
      </div>
    </Page>
  </div>
);

export default { title: 'Page in full size', Show } satisfies Exhibit;
