import * as catalogue from "./catalogue/index.ts";
import * as finance from "./finance/index.ts";
import * as fleet from "./fleet/index.ts";
import * as people from "./people/index.ts";
import * as purchasing from "./purchasing/index.ts";
import * as sales from "./sales/index.ts";

const LENGTH = 100_000;
/** On a free machine nearly all take less than 100; one that goes back over its text needs many seconds. */
const MOST_MS = 2000;

const longRunOf = (text: string) => text.repeat(LENGTH / text.length);

const TEXTS: Readonly<Record<string, string>> = {
  spaces: longRunOf(" "),
  "Latin letters": longRunOf("a"),
  "Arabic letters": longRunOf("ك"),
  digits: longRunOf("1"),
  "digits of three scripts": longRunOf("1٢۳4"),
  "direction marks": longRunOf("\u200F\u202E"),
  "combining marks": `a${longRunOf("\u0301\u0316")}`,
  "signs for sentences": longRunOf("ﷺ"),
  "question marks": longRunOf("؟"),
  "signs behind a unit": `سلك 4 مم${longRunOf("؟")}م`,
  "signs between blanks": longRunOf("ﷺ "),
  "sizes in one word": `${longRunOf("22MM")}x`,
  "blanks behind a number": `كوع 4${longRunOf(" ")}م`,
  "a size of many sides": `لوح ${longRunOf("2x")}2 سم`,
  "words before a person's name": longRunOf("ابو "),
  // Blanks in front, since a text is also tried without its first characters.
  "a heading with empty cells": `  الصنف${longRunOf("\t")}الكمية`,
  "blanks behind «المطلوب»": `  المطلوب${longRunOf(" ")}كوع`,
  "digits behind «المطلوب»": `  المطلوب: ${longRunOf("1")}- كوع`,
  "blanks around the dash behind a number": `  1${longRunOf(" ")}-${longRunOf(" ")}inch كوع`,
  "numbered lines of digits": `  1- ${longRunOf("1")}a\n2- ${longRunOf("1")}a`,
  ["__proto__"]: "__proto__",
  constructor: "constructor",
  "the first half of an emoji": "كوع \uD83D",
  "the last half of an emoji": "\uDE00 elbow",
};

/** How each exported function is given a text from outside. */
type Readers = Readonly<Record<string, (text: string) => unknown>>;

const item = (nameAr: string) => ({
  itemCode: "1",
  nameAr,
  nameEn: "elbow",
  category: "فيتنج",
  unit: "حبة",
  price: 10,
  cost: 5,
  available: 3,
  kind: "dead" as const,
  lastSaleMonth: "2026-01",
});
const elbow = item("كوع 2 بوصة");
const request = catalogue.parseRequest("10 كوع 2 بوصة").lines[0]!;
const index = catalogue.buildMatchIndex([elbow], ["KTP"]);

const catalogueReaders: Readers = {
  indexNames: (name) => catalogue.indexNames([{ name, kind: "CUSTOMER" }]),
  maskRequest: (text) =>
    catalogue.maskRequest(text, { names: catalogue.indexNames([{ name: "سالم كوع", kind: "CUSTOMER" }]) }),
  cleanTranscript: (text) => catalogue.cleanTranscript([text]),
  redactRequest: catalogue.redactRequest,
  requestLines: catalogue.requestLines,
  maskText: (text) =>
    catalogue.maskText(text, { names: catalogue.indexNames([{ name: text, kind: "CUSTOMER" }]) }),
  maskIdentifiers: (text) => catalogue.maskIdentifiers(text),
  unmaskText: (text) => catalogue.unmaskText(text, { "[[PHONE_1]]": text }),
  unmaskDeep: (text) => catalogue.unmaskDeep({ [text]: [text] }, {}),
  isPlaceholderMap: (text) => catalogue.isPlaceholderMap({ [text]: text }),
  cleanReading: (text) =>
    catalogue.cleanReading({
      items: [{ line: text }, { line: 1, group: text, qty: text, unit: text, item: text, note: text }],
      skipped: [{ line: text, kind: text }],
      questions: [text],
    }),
  checkBarcode: catalogue.checkBarcode,
  normalizeBarcode: catalogue.normalizeBarcode,
  gtinCheckDigitOk: catalogue.gtinCheckDigitOk,
  isRepeatedValueKind: catalogue.isRepeatedValueKind,
  isEnglishValue: catalogue.isEnglishValue,
  buildMatchIndex: (text) => catalogue.buildMatchIndex([item(text)], [text]),
  brandWordsOf: catalogue.brandWordsOf,
  youtubeVideoId: catalogue.youtubeVideoId,
  modelCodes: catalogue.modelCodes,
  withoutModelCodes: catalogue.withoutModelCodes,
  matchSallaListing: (text) =>
    catalogue.matchSallaListing(
      { name: text, optionValue: text, brand: text, sku: text, barcode: text },
      index,
    ),
  itemForFileName: (name) => catalogue.itemForFileName(name, index),
  splitScripts: catalogue.splitScripts,
  sallaSearchText: (text) => catalogue.sallaSearchText(text, text),
  systemLanguageVariants: catalogue.systemLanguageVariants,
  systemLanguageMatches: catalogue.systemLanguageMatches,
  withoutSender: catalogue.withoutSender,
  profileItem: (text) => catalogue.profileItem(item(text)),
  prepareEntry: (text) => catalogue.prepareEntry(item(text)),
  catalogQuoteSpecs: (text) => catalogue.catalogQuoteSpecs(item(text)),
  catalogueSpelling: catalogue.catalogueSpelling,
  readItemPhrase: catalogue.readItemPhrase,
  canonicalTokens: catalogue.canonicalTokens,
  bareNumbers: catalogue.bareNumbers,
  specsOfText: (text) => catalogue.specsOfText(text, [text], [2]),
  parseLine: (text) => catalogue.parseLine(text, 0, text),
  asksFor: (text) => catalogue.asksFor(text, () => false),
  entryFinder: (text) => catalogue.entryFinder([catalogue.prepareEntry(item(text))])(request),
  rankEntries: (text) => catalogue.rankEntries(request, [catalogue.prepareEntry(item(text))]),
  nameTokens: catalogue.nameTokens,
  canonicalHead: catalogue.canonicalHead,
  familyHead: catalogue.familyHead,
  itemTokens: (text) => catalogue.itemTokens(item(text)),
  familyFit: (text) => catalogue.familyFit(item(text), elbow),
  reviewQuote: (text) => catalogue.reviewQuote([{ ...item(text), row: 1, qty: 2 }]),
  isPipe: (text) => catalogue.isPipe(item(text)),
  isFitting: (text) => catalogue.isFitting(item(text)),
  pipeSystemOf: (text) => catalogue.pipeSystemOf(item(text)),
  pipeBrandOf: (text) => catalogue.pipeBrandOf(item(text)),
  foldLetters: catalogue.foldLetters,
  prepareRequest: catalogue.prepareRequest,
  prepareText: catalogue.prepareText,
  plainNumber: catalogue.plainNumber,
  unitOf: catalogue.unitOf,
  readTables: (text) => catalogue.readTables([text, text]),
  quoteTableProducts: catalogue.quoteTableProducts,
  quoteTableQuantities: catalogue.quoteTableQuantities,
  parseRequest: (text) => catalogue.parseRequest(text),
  sizeNumbers: catalogue.sizeNumbers,
  sizePattern: catalogue.sizePattern,
  extractSpecs: catalogue.extractSpecs,
  sizePhrases: catalogue.sizePhrases,
  extractAttributes: catalogue.extractAttributes,
  specsOf: (text) => catalogue.specsOf(item(text)),
  scoreSubstitute: (text) => catalogue.scoreSubstitute(item(text), elbow, 1, "2026-06"),
  canonicalWord: catalogue.canonicalWord,
};

const salesReaders: Readers = {
  companyNumber: sales.companyNumber,
  billPaymentKind: sales.billPaymentKind,
  salesLocationCodes: sales.salesLocationCodes,
  isSaudiLocation: (text) => sales.isSaudiLocation({ lat: text, lng: text }),
  parseSharedLocation: sales.parseSharedLocation,
  shortMapLink: sales.shortMapLink,
  savedVisitOutcomeCode: (text) => sales.savedVisitOutcomeCode(text, text),
  looksLikeANumber: sales.looksLikeANumber,
  isShopNumber: sales.isShopNumber,
};

const fleetReaders: Readers = {
  ownerOnlyFinancePath: fleet.ownerOnlyFinancePath,
  sarToHalalas: fleet.sarToHalalas,
  normalizeNoticeText: fleet.normalizeNoticeText,
  normalizePlate: fleet.normalizePlate,
  formatPlate: fleet.formatPlate,
  trackerPlate: fleet.trackerPlate,
  parseViolationNotice: fleet.parseViolationNotice,
  isSpeeding: fleet.isSpeeding,
  sizeTypeOf: (text) => fleet.sizeTypeOf(fleet.typeInput(item(text))),
  similarityKey: (text) => fleet.similarityKey(fleet.typeInput(item(text))),
  sellingUnitOf: fleet.sellingUnitOf,
  estimateItemSize: (text) => fleet.estimateItemSize(item(text)),
};

const purchasingReaders: Readers = {
  categoryKey: purchasing.categoryKey,
  detectCashAccounts: (name) =>
    purchasing.detectCashAccounts(
      [{ customerNo: "1", name, nameEn: name, documents: 9, items: 9, hasSite: false }],
      { documents: 10, items: 10 },
    ),
  parseWhatsappAttachment: purchasing.parseWhatsappAttachment,
  whatsappFileDate: purchasing.whatsappFileDate,
  whatsappAttachmentName: purchasing.whatsappAttachmentName,
  cleanSupplierInvoiceReading: (text) =>
    purchasing.cleanSupplierInvoiceReading({
      supplierInvoiceNo: text,
      invoiceDate: text,
      supplierName: text,
      invoiceTotalIncl: text,
      clear: true,
      note: text,
      noteEn: text,
      lines: [{ itemCode: text, description: "كوع", unit: text, qty: text, unitPrice: text }],
    }),
  foldName: purchasing.foldName,
  sameCustomer: (text) => purchasing.sameCustomer(text, text),
  pickNote: (text) =>
    purchasing.pickNote({ deliveryNoteNo: text, invoiceNo: text, date: text, customerName: text }, [
      { outNo: text, billNo: text, outDate: text, customerName: text },
    ]),
  digitsOnly: purchasing.digitsOnly,
  documentNumber: purchasing.documentNumber,
  cleanReceiptReading: (text) =>
    purchasing.cleanReceiptReading({
      kind: text,
      deliveryNoteNo: text,
      invoiceNo: text,
      date: text,
      customerName: text,
      signed: text,
      receiverName: text,
      note: text,
      clear: true,
    }),
  parseStatementAmount: purchasing.parseStatementAmount,
  cleanSupplierStatementReading: (text) =>
    purchasing.cleanSupplierStatementReading({
      supplierName: text,
      periodFrom: text,
      periodTo: text,
      opening: text,
      openingSide: text,
      closing: text,
      closingSide: text,
      clear: true,
      note: text,
      noteEn: text,
      lines: [{ date: text, kind: text, reference: text, debit: text, credit: text, balance: text }],
    }),
};

const matcherOf = (name: string) =>
  finance.createArrangementMatcher(
    [{ name }],
    [{ id: "1", name, status: "active" }],
    [{ code: "1", name, isActive: true }],
    [{ name }],
  );
const matcher = matcherOf("مؤسسة سالم");

const financeReaders: Readers = {
  isArrangementAccount: (text) => finance.isArrangementAccount(text, text),
  cleanVatNumber: finance.cleanVatNumber,
  isValidSaudiVatNumber: finance.isValidSaudiVatNumber,
  isSaudiCountry: finance.isSaudiCountry,
  missingStandardBuyerFields: (text) =>
    finance.missingStandardBuyerFields({
      name: text,
      vatNumber: text,
      street: text,
      buildingNo: text,
      district: text,
      city: text,
      postalCode: text,
      country: text,
    }),
  counterMobileOf: finance.counterMobileOf,
  isTarvoCustomerNumber: finance.isTarvoCustomerNumber,
  needsApprovalCode: finance.needsApprovalCode,
  returnRulesOf: (text) => finance.returnRulesOf([{ code: text }, text]),
  paidByLabel: finance.paidByLabel,
  classifyAccount: (text) => finance.classifyAccount({ type: text, parentName: text, name: text }),
  createArrangementMatcher: matcherOf,
  "its supplier": (text) => matcher.supplier(text, text),
  "its staff": matcher.staff,
  "its isCustomer": matcher.isCustomer,
  classifyArrangement: (text) =>
    finance.classifyArrangement(
      { description: text, accountCode: text, accountName: text, credit: "1.00", entryDate: "2026-01-31" },
      matcher,
    ),
  vatDocTypeOf: finance.vatDocTypeOf,
  partyVatStatusOf: finance.partyVatStatusOf,
  refDatabase: finance.refDatabase,
};

const segments = (text: string) => [{ speaker: text, startMs: 0, endMs: 1, text, language: text }];

const peopleReaders: Readers = {
  matchingTurns: (text) => people.matchingTurns(segments(text), text),
  meetingSearchText: (text) =>
    people.meetingSearchText({
      title: text,
      notes: text,
      speakers: { [text]: text },
      segments: segments(text),
      extra: [text],
    }),
  searchWords: people.searchWords,
  hasPrivateWorkDetails: people.hasPrivateWorkDetails,
  helpAudioType: people.helpAudioType,
  redactForSpeech: (text) => people.redactForSpeech(text, "ar"),
  "redactForSpeech in English": (text) => people.redactForSpeech(text, "en"),
  speakableText: (text) => people.speakableText(text, "ar"),
  "speakableText in English": (text) => people.speakableText(text, "en"),
  speechParts: (text) => people.speechParts(text, "ar"),
  answerSpeech: (text) => people.answerSpeech(text),
  speechLanguageOf: people.speechLanguageOf,
  assistantVocabularyKind: (text) => people.assistantVocabularyKind(text, text, text),
  parseClock: people.parseClock,
  cleanMinutes: (text) => {
    const line = { ar: text, en: text, at: text };
    return people.cleanMinutes(
      people.RawMinutesSchema.parse({
        title_ar: text,
        title_en: text,
        summary_ar: text,
        summary_en: text,
        decisions: [line],
        open_questions: [line],
        topics: [line],
        action_items: [{ ...line, owner: text, due: text }],
        speaker_names: [{ speaker: text, name: text, reason: text }],
      }),
      { durationMs: null, speakers: [text], model: "", now: new Date(0) },
    );
  },
  summaryExcerpt: people.summaryExcerpt,
  notesForSpeech: people.notesForSpeech,
  buildSpeechContext: (text) =>
    people.buildSpeechContext({ general: [], notes: text, linked: [text], people: [text], other: [text] }),
  segmentsFromTokens: (text) => people.segmentsFromTokens([{ text, speaker: text, language: text }]),
  speakerLabel: (text) => people.speakerLabel(text, {}),
  transcriptLines: (text) => people.transcriptLines(segments(text), {}),
  meetingAudioType: people.meetingAudioType,
};

/** Of this process alone: other work on the machine doesn't count. */
function processorMs(work: () => unknown): number {
  const before = process.cpuUsage();
  work();
  const { user, system } = process.cpuUsage(before);
  return (user + system) / 1000;
}

/** Another text each time, as some readers remember what they have read. */
const isSlow = (read: (text: string) => unknown, text: string) =>
  [0, 1, 2].every((cut) => processorMs(() => read(text.length < LENGTH ? text : text.slice(cut))) > MOST_MS);

describe.each(
  Object.entries({
    catalogueReaders,
    salesReaders,
    fleetReaders,
    purchasingReaders,
    financeReaders,
    peopleReaders,
  }),
)("%s", (_, readers) => {
  test.each(Object.entries(readers))("%s reads any text, and soon", (_name, read) => {
    const slow = Object.entries(TEXTS).filter(([, text]) => isSlow(read, text));
    expect(slow.map(([kind]) => kind)).toEqual([]);
  });
});

const VALUES = [undefined, null, true, 1, NaN, "", [], {}, [null, 1, "a", [], {}], Object.create(null)];
const LISTS = ["items", "skipped", "questions", "lines", "decisions", "action_items", "speaker_names"];

test.each<[string, (value: unknown) => unknown]>([
  ["cleanReading", catalogue.cleanReading],
  ["cleanTranscript", catalogue.cleanTranscript],
  ["isPlaceholderMap", catalogue.isPlaceholderMap],
  ["unmaskDeep", (value) => catalogue.unmaskDeep(value, {})],
  ["isRepeatedValueKind", catalogue.isRepeatedValueKind],
  ["isQuoteSourceIssue", catalogue.isQuoteSourceIssue],
  ["isSaudiLocation", (value) => sales.isSaudiLocation({ lat: value, lng: value })],
  ["cleanSupplierInvoiceReading", purchasing.cleanSupplierInvoiceReading],
  ["cleanReceiptReading", purchasing.cleanReceiptReading],
  ["cleanSupplierStatementReading", purchasing.cleanSupplierStatementReading],
  ["isValidSaudiVatNumber", finance.isValidSaudiVatNumber],
  ["isSaudiCountry", finance.isSaudiCountry],
  ["orderEditable", finance.orderEditable],
  ["returnRulesOf", finance.returnRulesOf],
  [
    "segmentsFromTokens",
    (value) => people.segmentsFromTokens([value, { text: value }, { text: "a", speaker: value }]),
  ],
])("%s takes any value", (_, read) => {
  for (const value of VALUES) {
    const inLists = Object.fromEntries(LISTS.map((name) => [name, value]));
    const inElements = Object.fromEntries(LISTS.map((name) => [name, [value]]));
    for (const given of [value, inLists, inElements]) expect(() => read(given)).not.toThrow();
  }
});
