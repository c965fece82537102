interface ModelOption {
  readonly modelId: string;
  readonly label: string;
  readonly isRecommended?: boolean;
}

const offered: readonly ModelOption[] = [
  { modelId: "zavik-agent", label: "ZAVIK Agent", isRecommended: true },
  { modelId: "qwen3.5-plus", label: "Qwen 3.5 PLUS" },
  { modelId: "kimi-k2.5", label: "Kimi K2.5" },
];

/** The models to choose from. One that was set elsewhere and isn't offered stands first, under its id. */
export function modelOptions(currentModelId: string): readonly ModelOption[] {
  const isOffered = offered.some(({ modelId }) => modelId === currentModelId);
  return isOffered ? offered : [{ modelId: currentModelId, label: currentModelId }, ...offered];
}
