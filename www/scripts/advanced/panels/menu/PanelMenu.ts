/** The context menu of the panels. */
export class PanelMenu {
  /** @param config the selector of the panels' elements */
  constructor(readonly config: { selector: string }) {}
}
