import { fieldsOf } from "#/base/read-fields";

/** With what a block asks a language model. */
interface ModelParameters {
  readonly model: string;
  readonly temperature: number;
  readonly top_p: number;
  readonly max_tokens: number;
}

const defaultLLMParams: ModelParameters = {
  model: "zavik-chat",
  temperature: 0.5,
  top_p: 1,
  max_tokens: 128_000,
};

/** What a value leaves open is as usual. */
export function modelParametersOf(value: unknown): ModelParameters {
  const given = Object.entries(fieldsOf(value)).filter(([, field]) => field != null);
  return { ...defaultLLMParams, ...Object.fromEntries(given) };
}
