/*
 * Keeps the package manager reachable under its id in a web workspace, although none of its calls
 * can be carried out there. One shared function stands behind all of them and rejects with "Method
 * not implemented.", so a client gets a clear failure from the call itself.
 */
import { ConnectionService } from "#/channel/connection-service";
import type { ServiceEvents, ServiceId } from "#/channel/service-id";
import { notImplemented } from "./not-implemented";

export const PACKAGE_MANAGER_SERVICE_ID: ServiceId<PackageManager> = "zv/service-package-manager";

interface PackageManagerEvents {
  RegistryPackageInstalled: { readonly name: string; readonly version: string } | undefined;
}

/**
 * Loose enough that a single function fits every member: it takes any arguments, and a
 * Promise<never> can stand where a Promise<unknown> is asked for.
 */
type Call = (...args: readonly unknown[]) => Promise<unknown>;

/** Installs and publishes packages where they lie on a disk. */
interface PackageManager {
  /**
   * The class doesn't declare this one; it inherits it from ConnectionService, typed by the events
   * given there.
   */
  readonly serverEvents: ServiceEvents<PackageManagerEvents>;
  readonly publishToFile: Call;
  readonly publishToLocalStore: Call;
  readonly publishToRegistry: Call;
  readonly importFromFile: Call;
  readonly installPackage: Call;
  readonly installAll: Call;
  readonly abortInstallAll: Call;
  readonly removePackage: Call;
  readonly checkRegistryPackageExists: Call;
  readonly getRegistryPackageInfo: Call;
  readonly getPackageDetail: Call;
  readonly searchPackages: Call;
  readonly listPackageDependencies: Call;
  readonly listWorkspaceDependencies: Call;
  readonly writeIconFile: Call;
}

/** Packages of a web workspace come from the registry by themselves, so there is nothing to manage. */
export class WebPackageManagerService
  extends ConnectionService<PackageManagerEvents>
  implements PackageManager
{
  /**
   * The function is async, so a caller gets a rejected promise and never a synchronous throw. As
   * class fields these are set after super() returns, so the base constructor can't see them yet.
   */
  readonly publishToFile = notImplemented;
  readonly publishToLocalStore = notImplemented;
  readonly publishToRegistry = notImplemented;
  readonly importFromFile = notImplemented;
  readonly installPackage = notImplemented;
  readonly installAll = notImplemented;
  readonly abortInstallAll = notImplemented;
  readonly removePackage = notImplemented;
  readonly checkRegistryPackageExists = notImplemented;
  readonly getRegistryPackageInfo = notImplemented;
  readonly getPackageDetail = notImplemented;
  readonly searchPackages = notImplemented;
  readonly listPackageDependencies = notImplemented;
  readonly listWorkspaceDependencies = notImplemented;
  readonly writeIconFile = notImplemented;

  constructor() {
    super(PACKAGE_MANAGER_SERVICE_ID);
  }
}
