/*
 * Translates between the platform's camelCase records and the bridge's snake_case ones. Requests
 * go out through the functions named toBridge, and answers come back through those named
 * fromBridge; both lean on small helpers for the nested totals, messages and addresses. Each
 * function builds a new object and keeps no state. None of them validates, so a caller that needs
 * checked data has to parse it with the schemas before or after the conversion.
 */
import { normalizeDigits } from "../../foundation/text.ts";
import { cleanVatNumber } from "../checkout/buyers.ts";
import {
  type BridgeBalance,
  type BridgeDayTotals,
  type BridgeDocumentRequest,
  type BridgeDocumentResult,
  type BridgeHealth,
  type BridgeJournalRequest,
  type BridgeMessage,
  type BridgePaymentRequest,
  type BridgeReceipt,
} from "./bridge-records.ts";
import {
  type EngineAddress,
  type EngineMessage,
  type EngineTotals,
  type TaxDocumentRequest,
  type TaxDocumentResult,
} from "./documents.ts";
import {
  type EngineBalance,
  type EngineDayTotals,
  type EngineHealth,
  type EngineJournal,
  type EnginePayment,
  type EngineReceipt,
} from "./engine-records.ts";

/**
 * Every field is named, so that nothing else travels. Values pass as they are, but for numbers
 * that people type in many ways.
 */

const copyTotals = ({ net, vat, total }: EngineTotals): EngineTotals => ({ net, vat, total });

/**
 * Picks two fields from each message, so an extra key such as a trace is dropped at this depth
 * too. An empty list stays empty.
 */
const copyMessages = (messages: readonly BridgeMessage[]): EngineMessage[] =>
  messages.map(({ code, message }) => ({ code, message }));

/**
 * A null or empty part stops at the && and passes unchanged, so normalizeDigits gets only text
 * that has something in it. The building number "٧٠١٢" leaves as "7012", while a street such as
 * "شارع ٧" keeps its digit as typed.
 */
const toBridgeAddress = (address: EngineAddress) => ({
  building_number: address.buildingNumber && normalizeDigits(address.buildingNumber),
  street: address.street,
  district: address.district,
  city: address.city,
  postal_code: address.postalCode && normalizeDigits(address.postalCode),
  country: address.country,
  additional_number: address.additionalNumber && normalizeDigits(address.additionalNumber),
});

/**
 * A VAT number typed with spaces and invisible direction marks leaves as "300000000000003"; a null
 * one stays null, as do a null address and a null original. The totals are copied and not computed
 * from the lines, so they must be right before this call.
 */
export function toBridgeDocumentRequest(request: TaxDocumentRequest): BridgeDocumentRequest {
  const { customer, original } = request;
  return {
    ref: request.ref,
    journal: request.journal,
    type: request.type,
    kind: request.kind,
    issued_at: request.issuedAt,
    customer: {
      ref: customer.ref,
      name: customer.name,
      vat_number: customer.vatNumber && cleanVatNumber(customer.vatNumber),
      address: customer.address && toBridgeAddress(customer.address),
      is_walk_in: customer.isWalkIn,
    },
    lines: request.lines.map((line) => ({
      item_code: line.itemCode,
      name: line.name,
      unit: line.unit,
      qty: line.qty,
      unit_price: line.unitPrice,
      discount: line.discount,
      tax_rate: line.taxRate,
    })),
    payments: request.payments.map(({ method, amount, reference }) => ({ method, amount, reference })),
    totals: copyTotals(request.totals),
    original: original && { ref: original.ref, legal_number: original.legalNumber },
    reason: request.reason,
  };
}

/**
 * On the bridge's side the legal number, uuid, counter, QR and totals can't be null, but the
 * platform's type allows null for them. Callers therefore still have to handle null, although this
 * function doesn't produce it for those fields.
 */
export function fromBridgeDocumentResult(result: BridgeDocumentResult): TaxDocumentResult {
  return {
    ref: result.ref,
    type: result.type,
    kind: result.kind,
    state: result.state,
    legalNumber: result.legal_number,
    uuid: result.uuid,
    counter: result.counter,
    qr: result.qr,
    totals: copyTotals(result.totals),
    warnings: copyMessages(result.warnings),
    errors: copyMessages(result.errors),
    xmlRef: result.xml_ref,
    issuedAt: result.issued_at,
  };
}

/**
 * An allocation may name its document by ref, by legal number or by both; the name that it lacks
 * travels as null.
 */
export function toBridgePaymentRequest(payment: EnginePayment): BridgePaymentRequest {
  return {
    ref: payment.ref,
    journal: payment.journal,
    customer_ref: payment.customerRef,
    direction: payment.direction,
    method: payment.method,
    amount: payment.amount,
    date: payment.date,
    reference: payment.reference,
    allocations: payment.allocations.map(({ documentRef, legalNumber, amount }) => ({
      document_ref: documentRef,
      legal_number: legalNumber,
      amount,
    })),
    memo: payment.memo,
  };
}

/**
 * Debit and credit are copied side by side and not netted. Whether the lines balance is the
 * business of EngineJournalSchema, not of this step.
 */
export function toBridgeJournalRequest({
  ref,
  journal,
  date,
  memo,
  lines,
}: EngineJournal): BridgeJournalRequest {
  return {
    ref,
    journal,
    date,
    memo,
    lines: lines.map(({ account, label, debit, credit, partnerRef }) => ({
      account,
      label,
      debit,
      credit,
      partner_ref: partnerRef,
    })),
  };
}

/**
 * A receipt with the state "failed" is returned like a posted one and not thrown, so the caller
 * has to look at the state.
 */
export function fromBridgeReceipt(receipt: BridgeReceipt): EngineReceipt {
  return {
    ref: receipt.ref,
    state: receipt.state,
    engineId: receipt.engine_id,
    warnings: copyMessages(receipt.warnings),
    errors: copyMessages(receipt.errors),
  };
}

/**
 * The balance is taken as the bridge gives it and isn't worked out again from the residuals of the
 * open invoices.
 */
export function fromBridgeBalance(balance: BridgeBalance): EngineBalance {
  return {
    customerRef: balance.customer_ref,
    balance: balance.balance,
    openInvoices: balance.open_invoices.map((invoice) => ({
      ref: invoice.ref,
      legalNumber: invoice.legal_number,
      issuedOn: invoice.issued_on,
      dueOn: invoice.due_on,
      total: invoice.total,
      residual: invoice.residual,
    })),
    asOf: balance.as_of,
  };
}

/**
 * The parameter's type is borrowed from the invoices, and credit notes fit it because both are
 * countedTotals. copyTotals leaves out the count, so it is named here.
 */
const copyCounted = (documents: BridgeDayTotals["invoices"]) => ({
  count: documents.count,
  ...copyTotals(documents),
});

export function fromBridgeDayTotals(day: BridgeDayTotals): EngineDayTotals {
  return {
    journal: day.journal,
    date: day.date,
    invoices: copyCounted(day.invoices),
    creditNotes: copyCounted(day.credit_notes),
    firstCounter: day.first_counter,
    lastCounter: day.last_counter,
    pending: day.pending,
  };
}

/**
 * The engine is written in as "odoo" and not read from the answer, so an engine key in the data
 * has no effect.
 */
export function fromBridgeHealth(health: BridgeHealth): EngineHealth {
  return {
    engine: "odoo",
    database: health.database,
    zatcaMode: health.zatca_mode,
    version: health.version,
    journals: health.journals.map((journal) => ({
      code: journal.code,
      ready: journal.ready,
      certificateExpiresOn: journal.certificate_expires_on,
      lastCounter: journal.last_counter,
    })),
    checkedAt: health.checked_at,
  };
}
