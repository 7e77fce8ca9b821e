import * as z from "zod";
import { complaints } from "../testing/complaints.ts";
import {
  ErrorSchema,
  MeSchema,
  paginated,
  PaginationQuerySchema,
  ViewAsStartSchema,
} from "./session-records.ts";

const me = {
  sub: "u1",
  email: null,
  name: "سالم",
  role: "driver",
  branchScope: [],
  employeeCode: "E7",
  surface: "field",
  isTest: false,
  viewingAs: null,
};

test("a session must say whether somebody is being viewed as", () => {
  expect(MeSchema.parse({ ...me, addedLater: 1 })).toEqual(me);
  const { viewingAs: _, ...silent } = me;
  expect(complaints(MeSchema, silent)).toHaveLength(1);
  expect(complaints(MeSchema, { ...me, surface: "console" })).toHaveLength(1);
});

test("an error needs neither details nor messages, but messages in both languages if any", () => {
  const error = { code: "database_waking", message: "Waking" };
  expect(ErrorSchema.parse({ error })).toEqual({ error });
  expect(complaints(ErrorSchema, { error: { ...error, messages: { en: "Waking" } } })).toHaveLength(1);
});

test("a page query reads texts, trims before it measures, and fills what is absent", () => {
  expect(PaginationQuerySchema.parse({ limit: "200", offset: "" })).toEqual({ limit: 200, offset: 0 });
  expect(PaginationQuerySchema.parse({ q: "x".repeat(200) + " ".repeat(10) }).q).toHaveLength(200);
  for (const limit of ["201", "0", "", "2.5", "ten"]) {
    expect(complaints(PaginationQuerySchema, { limit })).toHaveLength(1);
  }
});

test("a page holds its rows under the name it was given", () => {
  const page = { customers: ["a"], total: 1, limit: 50, offset: 0 };
  expect(paginated(z.string(), "customers").parse(page)).toEqual(page);
  expect(complaints(paginated(z.string(), "items"), page)).toHaveLength(1);
});

test("nothing but the user can be slipped into a request to view as another", () => {
  const userId = "6f1c2a34-5b6d-4e7f-8a9b-0c1d2e3f4a5b";
  expect(complaints(ViewAsStartSchema, { userId })).toEqual([]);
  expect(complaints(ViewAsStartSchema, { userId, role: "owner" })).toHaveLength(1);
});
