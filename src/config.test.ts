import { isApiConfigured } from "./config";

test.each([
  ["https://api.example.com", true],
  ["http://127.0.0.1:4100", true],
  ["", false],
  ["api.example.com", false],
  ["https:", false],
])("the API's address %j is one: %s", (apiBaseUrl, expected) => {
  expect(isApiConfigured({ apiBaseUrl })).toBe(expected);
});
