/*
 * Defines one SVG gradient per pair of edge kinds, once for the whole canvas, so that links can
 * refer to them by id instead of bringing their own.
 */
import { memo } from "react";
import { edgeGradientId, edgeKindColor, edgeKindPairs } from "#/pages/designer/core/edge-kind";
import styles from "./edge-gradients.module.css";

/** The colours between any two ends, of which each edge names one. */
export const EdgeGradients = memo(function EdgeGradients() {
  // The two colours are pure up to 35% and from 65% on, and blend between.
  return (
    <svg className={styles.gradients} aria-hidden>
      <defs>
        {edgeKindPairs.map(([from, to]) => (
          <linearGradient key={edgeGradientId(from, to)} id={edgeGradientId(from, to)}>
            <stop offset="35%" stopColor={edgeKindColor(from)} />
            <stop offset="65%" stopColor={edgeKindColor(to)} />
          </linearGradient>
        ))}
      </defs>
    </svg>
  );
});
