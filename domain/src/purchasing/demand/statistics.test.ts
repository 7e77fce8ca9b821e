/*
 * Pins the statistical helpers to values that can be checked by hand or that are fixed for a seed,
 * along with their edge cases: constant or short input, ties and singular matrices.
 */
import {
  benjaminiHochberg,
  meanAboveZeroPValue,
  mulberry32,
  normalUpperTail,
  pearson,
  permutationPValue,
  shuffled,
  solveLinear,
} from "./statistics.ts";

test("a seed stands for one sequence and one order", () => {
  const draw = (seed: number) => Array.from({ length: 4 }, mulberry32(seed));
  expect(draw(1)).toEqual([0.6270739405881613, 0.002735721180215478, 0.5274470399599522, 0.9810509674716741]);
  // The seed is cut to 32 bits, so adding 2 ** 32 changes nothing.
  expect(draw(1 + 2 ** 32)).toEqual(draw(1));

  const list = [1, 2, 3, 4, 5, 6];
  const random = jest.fn(mulberry32(7));
  const order = shuffled(list, random);
  expect([order.toSorted(), random.mock.calls.length]).toEqual([list, 5]);
  expect(shuffled(list, mulberry32(7))).toEqual(order);
  // A single element needs no draw, so the count stays at 5.
  expect(shuffled([1], random)).toEqual([1]);
  expect(random).toHaveBeenCalledTimes(5);
});

test("correlation is 0 where it has no meaning", () => {
  // The unpaired 900 lies beyond the common length and is ignored.
  expect(pearson([1, 2, 3, 900], [2, 4, 6])).toBeCloseTo(1, 12);
  expect(pearson([1, 2, 3], [3, 2, 1])).toBeCloseTo(-1, 12);
  expect([pearson([5, 5, 5], [1, 2, 3]), pearson([1], [1])]).toEqual([0, 0]);
});

test("a permutation test counts draws that reach the observed size, on both sides", () => {
  // No draw reaches 2, which leaves (1 + 0) / 2000; the p-value can't be 0.
  expect(permutationPValue(-2, () => 1.9, 1999)).toBe(0.0005);
  const draws = [2, -2, 1, 0];
  // Both 2 and -2 reach the size, so the result is (1 + 2) / 5.
  expect(permutationPValue(-2, () => draws.pop()!, 4)).toBe(3 / 5);
});

// In the second case 0.03 at rank 2 gives 0.03 · 3 / 2 = 0.045, but the 0.04 from rank 3 caps it.
test.each([
  [[], []],
  [
    [0.01, 0.04, 0.03],
    [0.03, 0.04, 0.04],
  ],
  [
    [0.0005, 0.2, 0.0005, 0.9],
    [0.001, 0.2667, 0.001, 0.9],
  ],
])("the q-values of %j are %j", (pValues, qValues) => {
  expect(benjaminiHochberg(pValues)).toEqual(qValues);
});

// The zero in the first corner forces a row swap.
test("equations are solved whatever the order of their rows", () => {
  const matrix = [
    [0, 2, 1],
    [1, 0, 0],
    [0, 1, 1],
  ];
  const solution = solveLinear(matrix, [7, 1, 5])!;
  expect(solution.map((value) => Math.round(value * 1e9) / 1e9)).toEqual([1, 2, 3]);
  // The caller's matrix must stay as it was.
  expect(matrix[0]).toEqual([0, 2, 1]);
  expect(
    solveLinear(
      [
        [1, 0],
        [2, 0],
      ],
      [1, 2],
    ),
  ).toBeNull();
});

test("tails and means", () => {
  expect(normalUpperTail(1.96)).toBeCloseTo(0.025, 5);
  expect(normalUpperTail(-1.96)).toBeCloseTo(0.975, 5);
  expect([[2, 2, 2], [0, 0], [4]].map(meanAboveZeroPValue)).toEqual([0, 1, 1]);
  expect(meanAboveZeroPValue([-1, 1])).toBeCloseTo(0.5, 6);
  // Here t is 3.464 with 2 degrees of freedom, which the approximation turns into a normal value
  // of about 1.516.
  expect(meanAboveZeroPValue([1, 2, 3])).toBeCloseTo(0.0648, 4);
});
