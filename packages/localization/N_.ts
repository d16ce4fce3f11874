/** Marks a text that is held now and translated where it is shown, so that it gets into the catalogues. */
export const N_ = <Text extends string>(text: Text): Text => text;
