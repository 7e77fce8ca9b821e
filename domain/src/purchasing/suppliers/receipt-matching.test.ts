/*
 * Checks how a signed paper finds its delivery note, from the folding of numbers and names up to
 * the choice among several notes. The cases of pickNote change one paper and one note that agree,
 * so that each shows the effect of a single rule or of two together.
 */
import {
  documentNumber,
  type ErpDeliveryNote,
  pickNote,
  type ReceiptFacts,
  sameCustomer,
} from "./receipt-matching.ts";

test.each([
  ["DN-000١٢٣", "123"],
  ["000", null],
  ["", null],
  [null, null],
])("the number in %j is %j", (text, number) => {
  expect(documentNumber(text)).toBe(number);
});

// "Al Noor Co." and "Noor Trading LLC" share one of two words, but 60% of two, rounded up, asks
// for both. "AB" fails for want of a word with three letters, and a lone «شركة» leaves no word to
// compare.
test.each([
  ["شركة النور للتجارة", "مؤسسة النُّور للتجاره", true],
  ["Al Noor Co.", "Noor Trading LLC", false],
  ["Noor Trading Est.", "NOOR", true],
  ["عبد الله القحطاني", "عبدالله القحطاني", true],
  ["عبد الله القحطاني", "عبد الرحمن القحطاني", false],
  ["أبو بكر الشهري", "أبو فهد الشهري", false],
  ["AB", "AB", false],
  ["شركة", "شركة", false],
  [null, "Noor", false],
])("%j and %j name the same customer: %s", (a, b, same) => {
  expect(sameCustomer(a, b)).toBe(same);
});

const paper: ReceiptFacts = {
  deliveryNoteNo: "DN 123",
  invoiceNo: null,
  date: "2024-03-10",
  customerName: "Noor Trading",
};
/**
 * Dated exactly seven days after the paper, the last day allowed; its invoice number ends with the
 * 1234 used below.
 */
const note: ErpDeliveryNote = {
  outNo: "00123",
  billNo: "991234",
  outDate: "2024-03-17",
  customerName: "Noor Trading Co",
};

test.each<[string, Partial<ReceiptFacts>, Partial<ErpDeliveryNote>, boolean]>([
  ["one number and the customer agree", {}, {}, true],
  ["a day too many lies between them", {}, { outDate: "2024-03-18" }, false],
  ["the note has no date", {}, { outDate: null }, true],
  ["only a number agrees", {}, { customerName: "Sahl" }, false],
  ["both numbers agree, whoever the customer is", { invoiceNo: "1234" }, { customerName: "Sahl" }, true],
  ["the end of the invoice number is too short", { invoiceNo: "234" }, {}, false],
  ["the invoice number is another one", { invoiceNo: "1235" }, {}, false],
  ["the note has no invoice", { invoiceNo: "1234" }, { billNo: null }, false],
  ["the paper has no number", { deliveryNoteNo: "-" }, {}, false],
])("when %s", (_, read, written, matches) => {
  // The first note has another number and must never be picked.
  const notes = [
    { ...note, outNo: "124" },
    { ...note, ...written },
  ];
  expect(pickNote({ ...paper, ...read }, notes)).toBe(matches ? notes[1] : null);
});

// Both notes fit, and the nearer date does not decide between them.
test("a choice between two notes is left to a person", () => {
  expect(pickNote(paper, [note, { ...note, outDate: "2024-03-09" }])).toBeNull();
});
