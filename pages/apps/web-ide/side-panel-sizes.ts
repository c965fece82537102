/** In pixels; the height is that of the dependencies. @public */
export const webIdeSidePanelSizes = {
  width: { default: 240, minimum: 120, maximum: 500 },
  height: { default: 200, minimum: 100, maximum: 400 },
};
