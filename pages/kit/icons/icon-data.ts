/** The drawing inside an SVG image of this size. It may stand in a page: what comes from outside has been cleaned. */
export interface Icon {
  readonly body: string;
  readonly width: number;
  readonly height: number;
}
