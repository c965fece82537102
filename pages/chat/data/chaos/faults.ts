/** How often something goes wrong, from 0 to 1, and how long things take. */
export interface Faults {
  /** Events that are lost, come twice, or are overtaken by the next one. */
  readonly lose: number;
  readonly repeat: number;
  readonly swap: number;
  /**
   * Connections, resumed streams and requests for data that fail, some of them late, some after they have done their work.
   */
  readonly refuse: number;
  /** Requests for data that take seconds to arrive, and so their answers. */
  readonly late: number;
  /** How far the stored form of a reply may lag behind what was sent, in milliseconds. */
  readonly storeLagMs: number;
  readonly latencyMs: number;
}

export const noFaults: Faults = {
  lose: 0,
  repeat: 0,
  swap: 0,
  refuse: 0,
  late: 0,
  storeLagMs: 0,
  latencyMs: 20,
};
