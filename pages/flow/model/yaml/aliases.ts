import { type Document, isCollection, isScalar, isSeq, type Node, visit, type YAMLSeq } from "yaml";
import { weightOfText } from "./check-room";
import { brokenBy } from "./parse-document";
import { TooLongError } from "./too-long-error";
import { copyOf, namesAround, setSurroundings, setWrittenText, surroundingsOf } from "./yaml-layout";

export const mayHoldAliases = /(?:^|[\s[{,:])\*[^\s*]/m;

/** How much aliases may add to a file. A service that writes them has a list once for all places that show it. */
const most = { repeated: 100_000, atOnce: 5000 };

/**
 * Writes out what aliases stand for: an edit at one place must not reach others, nor leave them without their anchor. Stops
 * now and then for whoever does it by and by.
 */
export function* withoutAliases(document: Document): Generator<void, Document> {
  const weights = new Map<Node, number>();
  let [repeated, next] = [0, most.atOnce];
  try {
    for (const { alias, named, replace } of referencesIn(document)) {
      // All that it holds stands above, and is written out already.
      const weight = weights.get(named) ?? weightOfNode(named);
      weights.set(named, weight);
      repeated += weight;
      if (repeated > most.repeated) throw new TooLongError();
      const node = copyOf(named);
      setSurroundings(node, surroundingsOf(alias));
      replace(node);
      if (repeated < next) continue;
      next = repeated + most.atOnce;
      yield;
    }
    return document;
  } catch (error) {
    return brokenBy(error);
  }
}

function weightOfNode(node: Node): number {
  let weight = 0;
  visit(node, {
    Node(_, own) {
      weight += 1 + (isScalar(own) ? weightOfText(own.value) : 0);
    },
  });
  return weight;
}

interface Reference {
  readonly alias: Node;
  readonly named: Node;
  readonly replace: (node: Node) => void;
}

/** In the order of the file. Takes away all anchors. */
function referencesIn(document: Document): readonly Reference[] {
  const anchors = new Map<string, Node>();
  const found: Reference[] = [];
  visit(document, {
    Alias(place, alias, path) {
      const named = anchors.get(alias.source);
      if (!named) throw new Error(`Nothing above *${alias.source} has this name`);
      if (path.includes(named)) throw new Error(`*${alias.source} stands in itself`);
      if (isCollection(named) && namesAround(alias, path) > 0) throw new TooLongError();
      forgetNames(path);
      // It is an entry of a list, or the key or value of a pair.
      const holder = path.at(-1) as unknown as Record<string, unknown> | YAMLSeq;
      const slots = (isSeq(holder) ? holder.items : holder) as Record<string, unknown>;
      found.push({ alias, named, replace: (node) => (slots[place!] = node) });
    },
    Value(_, node, path) {
      if (!node.anchor) return;
      anchors.set(node.anchor, node);
      delete node.anchor;
      forgetNames(path);
    },
  });
  return found;
}

/** A name that is a list or map is kept as it stands in the file, with what has changed in it now. */
function forgetNames(path: readonly unknown[]): void {
  for (const node of path) if (isCollection(node)) setWrittenText(node as Node, undefined);
}
