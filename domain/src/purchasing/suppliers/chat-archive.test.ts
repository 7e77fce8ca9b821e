/*
 * Checks how attachments and their times are read from lines of an exported WhatsApp chat, in both
 * the bracketed and the dashed layout, and how a date is taken from a file's name. Expected times
 * are in UTC, three hours behind Riyadh.
 */
import { parseWhatsappAttachment, whatsappAttachmentName, whatsappFileDate } from "./chat-archive.ts";

// 10:22 pm becomes 22:22 in Riyadh and 19:22 in UTC. 12:05 am is hour 0, so it falls on the day
// before in UTC. A ">" in the caption does no harm, because the end of the name is looked for only
// after the tag.
test.each([
  ["[15/03/2024, 10:22:33 pm] Sami: <attached: bill.pdf>", "2024-03-15T19:22:33.000Z"],
  ["\u200e[15/03/2024, 10:22:33\u202fPM] Sami: \u200e<ATTACHED: \u200ebill.pdf>", "2024-03-15T19:22:33.000Z"],
  [
    "[15/03/2024, 10:22:33 pm] Sami: فاتورة 1234.pdf • 2 pages <attached: bill.pdf>",
    "2024-03-15T19:22:33.000Z",
  ],
  ["[15/03/2024, 10:22:33 pm] Sami: 3 > 2: paid <attached: bill.pdf> ", "2024-03-15T19:22:33.000Z"],
  ["[١٥/٣/٢٠٢٤، ١٠:٢٢:٣٣ م] سامي: <المُرفق: bill.pdf>", "2024-03-15T19:22:33.000Z"],
  ["15/03/24, 9:05 am - Sami: bill.pdf (File Attached)", "2024-03-15T06:05:00.000Z"],
  ["15/03/24, 9:05  -  İsmail - Riyadh: bill.pdf (file attached) and more", "2024-03-15T06:05:00.000Z"],
  ["١٥/٣/٢٠٢٤، ١٠:٢٢ م - سامي: bill.pdf (ملف مرفق)", "2024-03-15T19:22:00.000Z"],
  ["15/03/2024 12:05 am - Sami: bill.pdf (file attached)", "2024-03-14T21:05:00.000Z"],
  ["15/03/2024 23:59 - Sami: bill.pdf (file attached)", "2024-03-15T20:59:00.000Z"],
])("%j was sent at %s", (line, sentAt) => {
  expect(parseWhatsappAttachment(line)).toEqual({ name: "bill.pdf", sentAt });
});

// With an am or pm marker the hour must be 1 to 12, so 13:05 pm and 0:30 am fail. 3/15/24 fails
// because 15 is read as the month, and a name made only of invisible marks counts as empty.
test.each([
  "[15/03/2024, 10:22:33 pm] Sami: attached: bill.pdf",
  "[15/03/2024, 10:22:33 pm] Sami: <attached bill.pdf>",
  "15/03/2024 13:05 pm - Sami: bill.pdf (file attached)",
  "15/03/2024 0:30 am - Sami: bill.pdf (file attached)",
  "15/03/2024 24:00 - Sami: bill.pdf (file attached)",
  "31/02/2024 10:00 - Sami: bill.pdf (file attached)",
  "3/15/24, 10:00 - Sami: bill.pdf (file attached)",
  "15/03/2024,10:00 - Sami: bill.pdf (file attached)",
  "[15/03/2024, 10:22] Sami: <attached: \u200e >",
  "15/03/2024, 10:00 - Sami: good morning",
  "",
])("%j speaks of no attachment", (line) => {
  expect(parseWhatsappAttachment(line)).toBeNull();
});

// Guards against patterns that backtrack: the time limit covers all four lines together, so work
// that grows with the square of the length would show.
test("long runs of blanks or accents don't hold up an import", () => {
  const blanks = " ".repeat(200_000);
  const accents = "\u0301\u0323".repeat(100_000);
  const started = performance.now();
  for (const line of [
    `[x]${blanks}y`,
    `15/03/24 9:05 - ${blanks}: ${blanks}y`,
    `[x] a: <attached${blanks}`,
  ]) {
    expect(parseWhatsappAttachment(line)).toBeNull();
  }
  expect(parseWhatsappAttachment(`[15/03/2024, 10:22] a: <attached: e${accents}>`)).not.toBeNull();
  expect(performance.now() - started).toBeLessThan(2000);
});

test("a file and its line in the chat come to the same name", () => {
  expect(whatsappAttachmentName(" \u200ecafe\u0301.pdf\u200f")).toBe("caf\u00e9.pdf");
});

// A date needs both dashes or neither, and no digit right before or after it. Only the first date
// counts, so the impossible 20240231 gives null although a valid date follows. Years must begin
// with 19 or 20.
test.each([
  ["IMG-20240315-WA0001.jpg", "2024-03-14T21:00:00.000Z"],
  ["scan 2024-03-15.pdf", "2024-03-14T21:00:00.000Z"],
  ["٢٠٢٤٠٣١٥.pdf", "2024-03-14T21:00:00.000Z"],
  ["20240231 20240315.pdf", null],
  ["2024-0315.pdf", null],
  ["202403151.pdf", null],
  ["18991231.pdf", null],
  ["21000101.pdf", null],
])("the name %s says %s", (name, date) => {
  expect(whatsappFileDate(name)).toBe(date);
});
