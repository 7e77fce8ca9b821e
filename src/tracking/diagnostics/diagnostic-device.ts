import {
  type DiagnosticModel,
  type DriverDiagnostic,
  DriverDiagnosticSchema,
} from "@tarvo/domain/delivery/diagnostics";
import { type About } from "../../device/about";

/** The phone in the few words that a report may say about it. */
export type DiagnosticDevice = Pick<
  DriverDiagnostic,
  "os" | "osVersion" | "appVersion" | "appBuild" | "model"
>;

export const UNKNOWN_DEVICE: DiagnosticDevice = {
  os: "android",
  osVersion: "0",
  appVersion: "0",
  model: "other",
};

export function createDiagnosticDevice(deps: {
  about: Pick<About, "appVersion" | "osVersion" | "manufacturer" | "model">;
  getAndroidBackgroundSettings: () => { appBuild?: unknown } | null;
}): () => DiagnosticDevice {
  const { about, getAndroidBackgroundSettings } = deps;
  const { appVersion, osVersion, appBuild } = DriverDiagnosticSchema.shape;
  return () => {
    const build = appBuild.safeParse(getAndroidBackgroundSettings()?.appBuild).data;
    return {
      os: "android",
      osVersion: osVersion.safeParse(about.osVersion).data ?? "0",
      appVersion: appVersion.safeParse(about.appVersion).data ?? "0",
      model: diagnosticModel(about.manufacturer ?? "", about.model ?? ""),
      ...(build !== undefined && { appBuild: build }),
    };
  };
}

/**
 * One of the models that a report may name, never the phone's own text, since that may hold a name that the owner gave
 * the phone.
 */
export function diagnosticModel(manufacturer: string, model: string): DiagnosticModel {
  const name = model.trim().toLowerCase();
  const known = MODELS.find(([pattern]) => pattern.test(name));
  if (known) return known[1];
  if (manufacturer === "Apple") return name.startsWith("iphone") ? "iphone" : "other";
  if (/^redmi\b/.test(name)) return "xiaomi_redmi";
  const maker = manufacturer.toLowerCase();
  if (maker === "google") return name.startsWith("pixel ") ? "pixel" : "other";
  return MAKERS.get(maker) ?? "other";
}

const MODELS: [RegExp, DiagnosticModel][] = [
  [/^moto g05$/, "moto_g05"],
  [/^sm-a14\d/, "galaxy_a14"],
  [/^sm-a15\d/, "galaxy_a15"],
  [/^sm-a16\d/, "galaxy_a16"],
  [/^sm-a32\d/, "galaxy_a32"],
  [/^redmi note 13$/, "redmi_note_13"],
  [/^redmi 13c$/, "redmi_13c"],
  [/^oppo a78$/, "oppo_a78"],
  [/^realme c55$/, "realme_c55"],
  [/^honor x8b$/, "honor_x8b"],
  [/^pixel 8$/, "pixel_8"],
  [/^(iphone se \(3rd generation\)|iphone14,6)$/, "iphone_se_3"],
];

const MAKERS = new Map<string, DiagnosticModel>([
  ["samsung", "samsung_galaxy"],
  ["xiaomi", "xiaomi"],
  ["oppo", "oppo"],
  ["realme", "realme"],
  ["motorola", "motorola"],
  ["vivo", "vivo"],
  ["huawei", "huawei"],
  ["honor", "honor"],
]);
