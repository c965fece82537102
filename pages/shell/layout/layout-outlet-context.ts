// The features read it too, so it lives in the kit.
export { type LayoutOutletContext, useLayoutOutletContext } from "#/pages/kit/layout-outlet-context";
