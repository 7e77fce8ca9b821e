import { complaints } from "../testing/complaints.ts";
import { CreateUploadRequestSchema, UNSUPPORTED_IMPORT_FILE_MESSAGE } from "./import-records.ts";

const upload = { type: "item_movement", fileName: "stock.csv" };

test.each([
  ["Stock (March) تقرير.XLSX", true],
  ["report.xls", false],
  ["a/b.csv", false],
  ["data.csv.txt", false],
  ["tab\t.csv", false],
  ["données.csv", false],
  [".csv", false],
])("the file name %j passes: %s", (fileName, passes) => {
  const expected = passes ? [] : [`fileName: ${UNSUPPORTED_IMPORT_FILE_MESSAGE.en}`];
  expect(complaints(CreateUploadRequestSchema, { ...upload, fileName })).toEqual(expected);
});

test.each([
  ["supplierCode", "0001234567", "12a45", "supplierCode must be numeric"],
  ["period", "2024-12", "2024-13", "period must be YYYY-MM"],
  ["asOf", "2024-02-31", "2024-02-32", "asOf must be YYYY-MM-DD"],
])("%s takes %s and refuses %s", (field, good, bad, message) => {
  expect(complaints(CreateUploadRequestSchema, { ...upload, [field]: good })).toEqual([]);
  expect(complaints(CreateUploadRequestSchema, { ...upload, [field]: bad })).toEqual([
    `${field}: ${message}`,
  ]);
});

test("the day that bills must precede is a real one", () => {
  expect(complaints(CreateUploadRequestSchema, { ...upload, billsBefore: "2024-02-30" })).toHaveLength(1);
});
