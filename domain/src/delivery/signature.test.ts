import { complaints } from "../testing/complaints.ts";
import { normaliseStrokes, signatureSize, SignatureStrokesSchema } from "./signature.ts";

const strokes = (count: number, points: number, point = [0, 0]) =>
  Array.from({ length: count }, () => Array.from({ length: points }, () => point));

test.each([
  ["a short one", strokes(200, 1), []],
  ["no stroke", [], 1],
  ["an empty stroke", [[]], 1],
  ["201 strokes", strokes(201, 1), 1],
  ["a point off the grid", [[[1000, 1001]]], 1],
  ["a point with three numbers", [[[1, 2, 3]]], 1],
  ["4001 points", strokes(1, 1).concat(strokes(2, 2000)), [": At most 4000 points"]],
  ["too long a text", strokes(1, 4000, [1000, 1000]), [": At most 32768 bytes"]],
  ["both at once", strokes(2, 4000, [1000, 1000]), [": At most 4000 points", ": At most 32768 bytes"]],
])("a signature of %s", (_what, signature, expected) => {
  const found = complaints(SignatureStrokesSchema, signature);
  expect(typeof expected === "number" ? found.length : found).toEqual(expected);
});

test("the size counts points and the characters of the compact text", () => {
  expect(signatureSize([[[0, 0]]])).toEqual({ points: 1, bytes: 9 });
  expect(signatureSize(strokes(1, 4000, [1000, 1000]) as never)).toEqual({ points: 4000, bytes: 48_003 });
});

test("a drawing keeps its proportions, stays on the grid and loses what repeats", () => {
  const drawn = [
    [
      { x: 250, y: 125 },
      { x: 250.1, y: 125.1 },
      { x: 600, y: -10 },
      { x: 600, y: 100 },
      { x: 250, y: 125 },
    ],
    [],
  ];
  expect(normaliseStrokes(drawn, { width: 500, height: 250 })).toEqual([
    [
      [500, 250],
      [1000, 0],
      [1000, 200],
      [500, 250],
    ],
  ]);
});
