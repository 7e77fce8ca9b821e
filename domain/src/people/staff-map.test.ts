import { complaints } from "../testing/complaints.ts";
import { StaffMapCorrectionSchema, StaffMapSnapshotSchema } from "./staff-map.ts";

const edited = { title: "Buyer", titleOwn: "", team: "purch", ring: "core", listed: true, areas: [] };
const person = (staffCode: string, areas: object[] = []) => ({
  ...edited,
  staffCode,
  name: "Ali",
  nameAr: "",
  status: "confirmed",
  score: 9,
  summary: "",
  broad: "",
  tasks: [],
  areas,
});
const map = {
  generatedAt: "2026-03-01T10:00:00+03:00",
  sourceRef: "a".repeat(64),
  interviews: { confirmed: 1, inRun: 2 },
  people: [person("A"), person("B")],
  links: [{ from: "A", to: "B", kinds: ["reports"] }],
  areas: [{ key: "steel", en: "Steel", ar: "حديد", thin: false }],
};

test("a map that doesn't hold together is told every fault", () => {
  expect(complaints(StaffMapSnapshotSchema, map)).toEqual([]);
  const broken = {
    ...map,
    people: [person("A"), person("A"), person("A", [{ key: "tiles", extra: false }])],
    areas: [...map.areas, ...map.areas],
    links: [...map.links, { from: "A", to: "A", kinds: ["goes"] }],
  };
  expect(complaints(StaffMapSnapshotSchema, broken)).toEqual([
    "people: A appears twice.",
    "people: A appears twice.",
    "areas: An area appears twice.",
    "links: A link must join two people on the map.",
    "links: A link must join two people on the map.",
    "people: tiles is not one of the map's areas.",
  ]);
});

test("a correction sets all editable fields, and only those", () => {
  const correction = { type: "person", staffCode: "A", ...edited };
  const accepts = (change: object) =>
    StaffMapCorrectionSchema.safeParse({ ...correction, ...change }).success;
  expect([accepts({}), accepts({ listed: undefined }), accepts({ score: 1 })]).toEqual([true, false, false]);
});
