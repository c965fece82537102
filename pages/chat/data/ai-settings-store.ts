import { derive, type Readable } from "#/base/cell";
import { deepEqual } from "#/base/equality";
import { withoutUnseen } from "#/base/foreign-text/without-hidden";
import { isDefined } from "#/base/is-defined";
import { isRecord } from "#/base/is-record";
import { tryParseJson, tryStringifyJson } from "#/base/json";
import type { Disposable } from "#/base/lifetime";
import { persistedCell, type TextStorage } from "#/base/persisted-cell";
import type { AiOptions } from "#/contracts/chat-socket";

const DEFAULT_CHAT_MODEL_ID = "zavik-agent";

/** A number that the user may set: its bounds, and what the form shows until then. */
interface NumberSetting {
  readonly min: number;
  readonly max: number;
  readonly initial: number;
}

export const aiNumberSettings = {
  temperature: { min: 0, max: 1, initial: 0.7 },
  topP: { min: 0, max: 1, initial: 1 },
  maxOutputTokens: { min: 1, max: 10_000_000, initial: 128_000 },
} satisfies Record<string, NumberSetting>;

/** The record as it is stored: a setting keeps its value while it is switched off. */
export interface ChatAISettings {
  readonly modelId: string;
  readonly systemPrompt?: string;
  readonly _enable_systemPrompt?: boolean;
  readonly temperature?: number;
  readonly _enable_temperature?: boolean;
  readonly topP?: number;
  readonly _enable_topP?: boolean;
  readonly maxOutputTokens?: number;
  readonly _enable_maxOutputTokens?: boolean;
}

/** The model that answers, and how: kept on this machine and sent with each message. */
export class AISettingsStore implements Disposable {
  readonly $: {
    /** What a message is sent with: the model, and what is switched on. */
    readonly settings$: Readable<AiOptions & Pick<ChatAISettings, "modelId">>;
    readonly formInitialValues$: Readable<ChatAISettings & Record<keyof typeof aiNumberSettings, number>>;
  };

  readonly #persisted$;

  /** Without a user's id the settings are a guest's, and stay for whoever signs in. */
  constructor(userId?: string, storage?: TextStorage) {
    this.#persisted$ = persistedCell<ChatAISettings>({
      key: "zavik_chat_ai_settings",
      read: (text) => {
        const stored = text && tryParseJson(text);
        const isForeign = isRecord(stored) && isDefined(stored["userId"]) && stored["userId"] !== userId;
        return parseSettings(isForeign ? undefined : stored);
      },
      write: (settings) => tryStringifyJson({ ...settings, userId }),
      equal: deepEqual,
      storage,
    });
    const persisted$ = this.#persisted$;
    this.$ = {
      settings$: derive(() => effectiveSettings(persisted$.value)),
      formInitialValues$: derive(() => {
        const { temperature, topP, maxOutputTokens } = aiNumberSettings;
        const stored = persisted$.value;
        return {
          ...stored,
          temperature: stored.temperature ?? temperature.initial,
          topP: stored.topP ?? topP.initial,
          maxOutputTokens: stored.maxOutputTokens ?? maxOutputTokens.initial,
        };
      }),
    };
  }

  /** Takes the values of the whole form. */
  updatePersistedSettings(values: ChatAISettings): void {
    this.#persisted$.set(parseSettings(values));
  }

  /** Another window may have changed the rest, such as the system prompt. */
  setModelId(modelId: string): void {
    this.updatePersistedSettings({ ...this.#persisted$.readStored(), modelId });
  }

  dispose(): void {
    this.#persisted$.dispose();
  }
}

function effectiveSettings(stored: ChatAISettings) {
  return {
    modelId: stored.modelId,
    ...(stored._enable_systemPrompt && { systemPrompt: stored.systemPrompt }),
    ...(stored._enable_temperature && { temperature: stored.temperature }),
    ...(stored._enable_topP && { topP: stored.topP }),
    ...(stored._enable_maxOutputTokens && { maxOutputTokens: stored.maxOutputTokens }),
  };
}

function parseSettings(value: unknown): ChatAISettings {
  if (!isRecord(value)) return { modelId: DEFAULT_CHAT_MODEL_ID };
  const { modelId, systemPrompt } = value;
  const isOn = (name: string) => {
    const flag = value[`_enable_${name}`];
    return typeof flag === "boolean" ? flag : undefined;
  };
  const numberOf = (name: keyof typeof aiNumberSettings) => {
    const number = value[name];
    const { min, max } = aiNumberSettings[name];
    return Number.isFinite(number) ? Math.min(Math.max(number as number, min), max) : undefined;
  };
  return {
    modelId: typeof modelId === "string" && modelId ? modelId : DEFAULT_CHAT_MODEL_ID,
    systemPrompt: typeof systemPrompt === "string" ? withoutUnseen(systemPrompt) : undefined,
    _enable_systemPrompt: isOn("systemPrompt"),
    temperature: numberOf("temperature"),
    _enable_temperature: isOn("temperature"),
    topP: numberOf("topP"),
    _enable_topP: isOn("topP"),
    maxOutputTokens: numberOf("maxOutputTokens"),
    _enable_maxOutputTokens: isOn("maxOutputTokens"),
  };
}
