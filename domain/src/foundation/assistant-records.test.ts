import { complaints } from "../testing/complaints.ts";
import {
  AssistantAskRequestSchema,
  assistantHistoryKey,
  PublicWebUrlSchema,
  sameAssistantAudience,
} from "./assistant-records.ts";

test("a conversation belongs to the user, the role and the set of branches", () => {
  const manager = { role: "branch_manager", branchScope: ["b", "A", "b", "B"] } as const;
  expect(assistantHistoryKey({ sub: "u1", ...manager })).toBe(
    '["u1",{"role":"branch_manager","branchScope":["A","B","b"]}]',
  );
  expect(manager.branchScope).toEqual(["b", "A", "b", "B"]);
  expect(sameAssistantAudience(manager, { role: "branch_manager", branchScope: ["A"] })).toBe(false);
  expect(
    sameAssistantAudience({ role: "owner", branchScope: ["A"] }, { role: "owner", branchScope: [] }),
  ).toBe(true);
});

test("a question ends with the user's own words", () => {
  const ask = (...roles: string[]) => ({
    locale: "ar",
    messages: roles.map((role) => ({ role, content: "كم بقي من الاسمنت؟" })),
  });
  expect(complaints(AssistantAskRequestSchema, ask("user", "assistant", "user"))).toEqual([]);
  expect(complaints(AssistantAskRequestSchema, ask("user", "assistant"))).toEqual([
    "messages: The last message must be from the user",
  ]);
  expect(complaints(AssistantAskRequestSchema, ask())).toHaveLength(1);
});

test.each([
  ["https://example.com/a?b=1", true],
  ["https://example.com:443/", true],
  ["https://example.homes/", true],
  ["https://وزارة.السعودية/خدمات", true],
  ["http://example.com/", false],
  ["https:example.com/../users", false],
  ["https://example.com:8443/", false],
  ["https://user@example.com/", false],
  ["https://:secret@example.com/", false],
  ["https://192.168.1.1/", false],
  ["https://3232235777/", false],
  ["https://[::1]/", false],
  ["https://localhost/", false],
  ["https://nas.HOME/", false],
  ["https://erp.internal/", false],
  [`https://example.com/${"a".repeat(2048)}`, false],
  ["not an address", false],
])("an answer may cite %.60s: %s", (url, passes) => {
  expect(complaints(PublicWebUrlSchema, url)).toHaveLength(passes ? 0 : 1);
});
