import { cell, derive, observe, type Readable } from "#/base/cell";
import { equalData, sameItems } from "#/base/equality";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { type ReadableMap, ReactiveMap } from "#/base/reactive-map";
import { TaskQueue } from "#/base/task-queue";
import { pageSignals, type PageSignals } from "#/pages/client/page-signals";
import { registryPackagePath } from "#/pages/client/workspace-paths";
import { makePackageId } from "../../model/identifiers";
import { type RegistryPackageInfo, registryPackageInfoCache } from "./package-info-cache";

type Files = readonly (readonly [path: string, text: string])[];

/** No project uses more, and the registry is asked for each. */
const mostPackages = 500;

interface RegistryPackagesOptions {
  readonly registry?: Pick<typeof registryPackageInfoCache, "getPackageInfo">;
  readonly signals?: PageSignals;
}

/**
 * The packages of the registry that the open one names, as files that say what the registry tells of them. A package that
 * can't be had for a moment stays as it was.
 */
export class RegistryPackages implements Disposable {
  readonly files: ReadableMap<string, string>;
  /** The names of those that are on their way for the first time. */
  readonly fetching$: Readable<readonly string[]>;

  readonly #fetching$ = cell<readonly string[]>([], sameItems);
  readonly #files = new ReactiveMap<string, string>();
  readonly #byId = new Map<string, Files>();
  readonly #language$: Readable<string>;
  readonly #registry: Pick<typeof registryPackageInfoCache, "getPackageInfo">;
  /** A project can name thousands of packages: to ask for all at once would hold up the window. */
  readonly #questions = new TaskQueue(20);
  readonly #bag = new DisposableBag();
  #wanted: readonly (readonly [name: string, version: string])[] = [];
  #takeIn: () => Promise<void> = async () => {};
  #refreshes = 0;
  #isWhole = true;

  constructor(language$: Readable<string>, options: RegistryPackagesOptions = {}) {
    const { registry = registryPackageInfoCache, signals = pageSignals } = options;
    this.#language$ = language$;
    this.#registry = registry;
    this.files = this.#files;
    this.fetching$ = this.#fetching$;
    this.#bag.add(this.#files);
    this.#bag.add(language$.subscribe(() => void this.#refresh()));
    this.#bag.add(
      signals.onReturn(() => {
        if (!this.#isWhole) void this.#refresh();
      }),
    );
  }

  /**
   * Fetches what is named here with its version, now and whenever that changes. `takeIn` reads the files that have come:
   * until then, a package counts as on its way.
   */
  follow(
    dependencies$: Readable<Readonly<Record<string, string>> | undefined>,
    takeIn: () => Promise<void> = async () => {},
  ): void {
    this.#takeIn = takeIn;
    const wanted$ = derive(
      () =>
        Object.entries(dependencies$.value ?? {})
          .filter(([, version]) => version)
          .slice(0, mostPackages),
      equalData,
    );
    this.#bag.add(
      observe(wanted$, (wanted) => {
        this.#wanted = wanted;
        void this.#refresh();
      }),
    );
  }

  dispose(): void {
    this.#refreshes++;
    this.#bag.dispose();
  }

  /** Only the newest refresh counts, however they end. */
  async #refresh(): Promise<void> {
    const refresh = ++this.#refreshes;
    const wanted = this.#wanted;
    const language = this.#language$.peek() || "en";
    const isNew = ([name, version]: (typeof wanted)[number]) => !this.#byId.has(makePackageId(name, version));
    this.#fetching$.set(wanted.filter(isNew).map(([name]) => name));
    const found = await Promise.all(
      wanted.map(([name, version]) =>
        this.#questions.enqueue(async () => {
          if (refresh !== this.#refreshes) return undefined;
          try {
            const info = await this.#registry.getPackageInfo(name, version, language);
            return info && filesOf(info);
          } catch (error) {
            console.error(`[RegistryPackages] ${name} can't be used`, error);
            return undefined;
          }
        }),
      ),
    );
    if (refresh !== this.#refreshes) return;

    const ids = wanted.map(([name, version]) => makePackageId(name, version));
    for (const id of this.#byId.keys()) if (!ids.includes(id)) this.#byId.delete(id);
    for (const [index, files] of found.entries()) if (files) this.#byId.set(ids[index]!, files);
    this.#isWhole = !found.includes(undefined);
    this.#files.replace([...this.#byId.values()].flat());
    await this.#takeIn();
    if (refresh === this.#refreshes) this.#fetching$.set([]);
  }
}

/** A manifest for the package and one for each of its blocks. They are JSON, which is read at once. */
function filesOf(info: RegistryPackageInfo): Files {
  const packageManifest = {
    name: info.packageName,
    version: info.packageVersion,
    icon: info.icon,
    displayName: info.title,
  };
  const blocks = info.blocks.map((block) => {
    const manifest = {
      icon: block.icon,
      title: block.title,
      description: block.description,
      inputs_def: block.inputHandleDefs,
      outputs_def: block.outputHandleDefs,
      additional_inputs: block.additionalInputs,
      additional_inputs_def: block.additionalInputDefs,
      additional_outputs: block.additionalOutputs,
      additional_outputs_def: block.additionalOutputDefs,
      executor: executorOf(block.executorName),
    };
    const type = block.type === "subflow" ? "subflow" : "task";
    return [`${type}s/${block.blockName}/${type}.zv.yaml`, manifest] as const;
  });
  const manifests = [["package.zv.yaml", packageManifest] as const, ...blocks];
  return manifests.map(([path, manifest]) => [
    registryPackagePath(info.packageId, path),
    JSON.stringify(manifest),
  ]);
}

/** Where the script lies is the package's own affair. */
function executorOf(name: string | undefined): object | undefined {
  return name === undefined ? undefined : name === "shell" ? { name } : { name, options: {} };
}
