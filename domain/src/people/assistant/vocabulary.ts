import { type RepeatedValueKind } from "../../catalogue/media/english-names.ts";

/** Columns whose values have names in both languages, whatever tool they come from. */
const KIND_OF_COLUMN = new Map<string, RepeatedValueKind>([
  ["unit", "unit"],
  ["category", "itemCategory"],
  ["knownCategories", "itemCategory"],
  ["district", "district"],
  ["city", "city"],
  ["docTypeName", "documentType"],
  ["doc_type", "documentType"],
  ["paymentMethod", "paymentMethod"],
  ["payment_method", "paymentMethod"],
  ["accountCategory", "accountCategory"],
]);

/**
 * More columns with such values, in the data of customers or of accounts only. In that of accounts, `category` is an
 * account's and not an item's.
 */
const KIND_IN_CUSTOMERS = new Map<string, RepeatedValueKind>([
  ["group", "customerGroup"],
  ["type", "customerType"],
]);
const KIND_IN_ACCOUNTS = new Map<string, RepeatedValueKind>([
  ["category", "accountCategory"],
  ["suggestedCategory", "accountCategory"],
  ["onyxType", "accountCategory"],
]);

/** In which dictionary the values of an evidence column are found. */
export function assistantVocabularyKind(
  tool: string,
  column: string,
  dataset?: string | null,
): RepeatedValueKind | null {
  const data = tool === "get_operational_data" ? dataset : tool === "search_customers" ? "customer" : null;
  const own = data === "customer" ? KIND_IN_CUSTOMERS : data === "accounts" ? KIND_IN_ACCOUNTS : null;
  return own?.get(column) ?? KIND_OF_COLUMN.get(column) ?? null;
}
