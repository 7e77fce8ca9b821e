/*
 * Tests a signature on its way from finger to form without rendering anything. The first tests
 * feed ready-made strokes to the capping and path functions; those under "on a pad" go through
 * `begin`, `extend` and `end` and look at the strokes kept or the signature returned. A drawing
 * needs `resize` before it can show or scale anything, which is why `pad` starts with it.
 */
import { SignatureStrokesSchema, signatureSize } from "@tarvo/domain/delivery/signature";
import { createSignatureDrawing } from "./signature-drawing";
import { capStrokes, strokePath } from "./strokes";

/**
 * Points side by side at height `y`. After 900 of them x starts again at 100, so it never passes
 * 999.
 */
const line = (length: number, y: number) =>
  Array.from({ length }, (_, index): [number, number] => [100 + (index % 900), y]);

test("too many strokes lose the shortest, of equal ones the latest, and keep their order", () => {
  // Every fifth stroke has two points and the others three, so 50 of the 250 go and 200 stay. The
  // height equals the index and tells which ones were kept.
  const strokes = Array.from({ length: 250 }, (_, index) => line(index % 5 === 0 ? 2 : 3, index));
  const kept = capStrokes(strokes).map((stroke) => stroke[0]![1]);
  expect(kept).toEqual(strokes.map((_, index) => index).filter((index) => index % 5 !== 0));
  expect(capStrokes(Array.from({ length: 201 }, (_, y) => line(3, y))).at(-1)![0]![1]).toBe(199);
});

test.each([
  ["many points", [line(9000, 5)]],
  ["long numbers", [line(1750, 500), line(1750, 600)]],
])("a signature of %s is thinned until it can be sent, with the ends of each stroke", (_name, strokes) => {
  const capped = capStrokes(strokes);
  expect(SignatureStrokesSchema.safeParse(capped).success).toBe(true);
  // Keeps the thinning from meeting the limit by throwing nearly everything away.
  expect(signatureSize(capped).points).toBeGreaterThan(1000);
  expect(capped.map((stroke) => [stroke[0], stroke.at(-1)])).toEqual(
    strokes.map((stroke) => [stroke[0], stroke.at(-1)]),
  );
});

test("a path names tenths at most, and a tap becomes a dot", () => {
  expect(strokePath([])).toBe("");
  // A path that only moves draws nothing, so a lone point gets a line of 0.1.
  expect(strokePath([{ x: 3, y: 3.54 }])).toBe("M3 3.5l0.1 0");
  expect(
    strokePath([
      { x: 0, y: 1 },
      { x: 2.06, y: 3.04 },
    ]),
  ).toBe("M0 1L2.1 3");
});

describe("on a pad", () => {
  const pad = () => {
    const drawing = createSignatureDrawing();
    drawing.resize({ width: 200, height: 100 });
    return drawing;
  };
  const draw = (drawing: ReturnType<typeof pad>, ...xs: number[]) => {
    drawing.begin({ x: xs[0]!, y: 50 });
    for (const x of xs.slice(1)) drawing.extend({ x, y: 50 });
    return drawing.end();
  };

  test("taps alone are nothing; beside a stroke they stay", () => {
    const drawing = pad();
    expect(draw(drawing, 10)).toBeUndefined();
    expect(draw(drawing, 10, 20)).toBeUndefined();
    expect(drawing.strokes()).toHaveLength(0);
    // The point at 11 is too close to the one at 10 to be kept, and 400 is held to the edge at
    // 200, which becomes 1000.
    expect(draw(drawing, 10, 11, 20, 400)).toEqual([
      [
        [50, 250],
        [100, 250],
        [1000, 250],
      ],
    ]);
    expect(draw(drawing, 60)).toHaveLength(2);
  });

  test("its own report coming back changes nothing; a cleared form empties it", () => {
    const drawing = pad();
    const signature = draw(drawing, 10.4, 20.4, 30.4)!;
    drawing.show(signature);
    expect(drawing.strokes()[0]![0]).toEqual({ x: 10.4, y: 50 });
    drawing.show(null);
    expect(drawing.strokes()).toHaveLength(0);
  });

  test("a stored signature waits for the pad's size", () => {
    const drawing = createSignatureDrawing();
    const stored: [number, number][][] = [
      [
        [0, 0],
        [500, 250],
        [1000, 500],
      ],
    ];
    // Without a width the value isn't remembered either, so the same value shown again below isn't
    // mistaken for one already drawn.
    drawing.show(stored);
    expect(drawing.strokes()).toHaveLength(0);
    drawing.resize({ width: 200, height: 100 });
    drawing.show(stored);
    expect(drawing.strokes()[0]![2]).toEqual({ x: 200, y: 100 });
  });

  test("a turned phone keeps the shape of what was drawn before", () => {
    const drawing = pad();
    const before = draw(drawing, 10, 100, 200)!;
    // Doubling the width turns x 10 into 20, and 20 of 400 is still 50 thousandths. The new stroke
    // is measured against the new width: 30 of 400 gives 75, and 50 gives 125.
    drawing.resize({ width: 400, height: 200 });
    drawing.show(before);
    const after = draw(drawing, 10, 20, 30)!;
    expect(after[0]).toEqual(before[0]);
    expect(after[1]![2]).toEqual([75, 125]);
  });
});
