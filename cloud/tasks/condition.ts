/**
 * Decides which output of a condition node is chosen for given inputs. chosenCase tries the cases
 * in order and asks holds about their expressions; holds looks the operator up in a table of
 * tests. A negative operator runs its positive test and flips the answer, so the two can't drift
 * apart. An operator outside both tables throws.
 */
interface Expression {
  readonly input_handle: string;
  readonly operator: string;
  readonly value?: unknown;
}

export interface ConditionCase {
  readonly handle: string;
  readonly logical?: string;
  readonly expressions?: readonly Expression[];
}

type Test = (value: unknown, operand: unknown) => boolean;

const isEmpty = (value: unknown) =>
  value === undefined ||
  value === null ||
  (typeof value === "object" ? Object.keys(value).length === 0 : value === "");
const has = (values: readonly unknown[], wanted: unknown) => values.some((value) => isSame(value, wanted));
/**
 * Anything but an object counts as having no fields. Otherwise Object.hasOwn would throw on null,
 * and the text "tea" would own the key "0".
 */
const fieldsOf = (value: unknown) => (typeof value === "object" && value !== null ? value : {});

/** Null is neither smaller nor larger than anything. */
const compared =
  (test: (value: number, operand: number) => boolean): Test =>
  (value, operand) =>
    value !== null && test(value as number, operand as number);

const tests: Readonly<Record<string, Test>> = {
  "==": isSame,
  "<": compared((value, operand) => value < operand),
  "<=": compared((value, operand) => value <= operand),
  ">": compared((value, operand) => value > operand),
  ">=": compared((value, operand) => value >= operand),
  "is null": (value) => value === null || value === undefined,
  "is true": (value) => value === true,
  "is false": (value) => value === false,
  "is empty": isEmpty,
  // A list must hold an item equal to the operand as a whole. For a text the operand becomes text
  // first, so 5 is found in "15".
  contains: (value, operand) =>
    Array.isArray(value) ? has(value, operand) : typeof value === "string" && value.includes(String(operand)),
  "has key": (value, operand) => Object.hasOwn(fieldsOf(value), String(operand)),
  "has value": (value, operand) => has(Object.values(fieldsOf(value)), operand),
  "starts with": (value, operand) => typeof value === "string" && value.startsWith(String(operand)),
  "ends with": (value, operand) => typeof value === "string" && value.endsWith(String(operand)),
};

const opposites: Readonly<Record<string, string>> = {
  "!=": "==",
  "is not null": "is null",
  "is not empty": "is empty",
  "not contains": "contains",
  "not has key": "has key",
  "not has value": "has value",
};

/** The output that a condition node chooses for these inputs: that of the first case that holds. */
export function chosenCase(
  cases: readonly ConditionCase[],
  inputs: Readonly<Record<string, unknown>>,
): string | undefined {
  return cases.find(({ expressions = [], logical }) => {
    // Every expression of a case is tested before the results are joined, so an unknown operator
    // throws even where an earlier result has settled the case.
    const results = expressions.map((expression) => holds(expression, inputs[expression.input_handle]));
    // One that doesn't say how its expressions are joined needs any of them.
    return logical === "AND" || results.length === 0 ? !results.includes(false) : results.includes(true);
  })?.handle;
}

function holds({ operator, value: operand }: Expression, value: unknown): boolean {
  const opposite = opposites[operator];
  const test = tests[opposite ?? operator];
  if (!test) throw new Error(`No condition is called "${operator}"`);
  // For "Ann" != "Al" the test "==" gives false and an opposite exists, so false !== true holds.
  return test(value, operand) !== (opposite !== undefined);
}

/**
 * Compares by content, so two separate lists with equal items match, while 1 and "1" differ by
 * their quotes.
 */
function isSame(a: unknown, b: unknown): boolean {
  return JSON.stringify(a) === JSON.stringify(b);
}
