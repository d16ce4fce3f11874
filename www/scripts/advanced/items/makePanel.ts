type PanelSite = { node: HTMLElement; index: string; streamId: string; signal: AbortSignal };

let maker: ((site: PanelSite) => void) | undefined;

/** Panels are widgets of their own folder, so the wiring says how one is made for whoever needs a preview. */
export const setPanelMaker = (make: (site: PanelSite) => void): void => {
  maker = make;
};

export const makePanel = (site: PanelSite): void => maker?.(site);
