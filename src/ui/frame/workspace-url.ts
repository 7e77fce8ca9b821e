import { type Role } from "@tarvo/domain/foundation/roles";
import {
  availableWorkspaces,
  type Surface,
  SURFACE_PAGE_PREFIXES,
} from "@tarvo/domain/foundation/workspaces";
import { company } from "../../config";

type Hosts = Pick<typeof company, "productionApi" | "webDomain">;

export interface WorkspaceLink {
  workspace: Surface;
  url: string;
}

/** The address of a workspace in the browser; null when this build knows none. */
export function workspaceUrl(
  workspace: Surface,
  apiBaseUrl: string,
  webUrl: string,
  hosts: Hosts = company,
): string | null {
  const page = workspace === "app" ? "/" : SURFACE_PAGE_PREFIXES[workspace];
  if (webUrl) {
    const web = parse(webUrl);
    return web && ["http:", "https:"].includes(web.protocol) ? web.origin + page : null;
  }
  const api = parse(apiBaseUrl);
  if (!api) return null;
  if (api.origin === hosts.productionApi && hosts.webDomain) {
    return `https://${hostLabels[workspace] ?? workspace}.${hosts.webDomain}${page}`;
  }
  const local = api.protocol === "http:" && api.port === "4000";
  return local ? `http://${api.hostname}:3000${page}` : null;
}

/** Links to the workspaces that a user's roles open, each workspace once. */
export function workspaceLinks(
  roles: readonly Role[],
  urlOf: (workspace: Surface) => string | null,
): WorkspaceLink[] {
  const workspaces = new Set(roles.flatMap((role) => availableWorkspaces(role)));
  return [...workspaces].flatMap((workspace) => {
    const url = urlOf(workspace);
    return url ? [{ workspace, url }] : [];
  });
}

/** The workspaces without a host of their own, which are on the host of the general console. */
const hostLabels: Partial<Record<Surface, string>> = { sales: "app", checkout: "app" };

function parse(address: string): URL | null {
  try {
    return new URL(address);
  } catch {
    return null;
  }
}
