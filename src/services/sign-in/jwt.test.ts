import { decodeJwtPayload, isExpired, rolesFromClaims } from "./jwt";
import { testToken } from "./testing/token";

test("claims are read whatever letters and padding they bring", () => {
  for (const name of ["", "س", "سا", "سائق ??>>~~ 🚚"]) {
    expect(decodeJwtPayload(testToken({ name }))).toEqual({ name });
  }
  expect(decodeJwtPayload("x.eyJhIjoxfQ==.y")).toEqual({ a: 1 });
});

test.each(["", "dev:driver", "a.", "a.b", "a.b.c", "a.WzFd.c", "a.bnVsbA.c"])("%p has no claims", (token) => {
  expect(decodeJwtPayload(token)).toBeNull();
});

test("only groups that are roles count, and a token ends at its last second", () => {
  expect(rolesFromClaims({ "cognito:groups": ["testers", "driver", 7] })).toEqual(["driver"]);
  expect(rolesFromClaims({ "cognito:groups": "driver" })).toEqual([]);
  expect([isExpired({ exp: 10 }, 9.9), isExpired({ exp: 10 }, 10), isExpired({}, 10)]).toEqual([
    false,
    true,
    false,
  ]);
});
