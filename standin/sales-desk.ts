import { haversineKm } from "@tarvo/domain/delivery/geometry";
import { riyadhDateOf } from "@tarvo/domain/foundation/riyadh-time";
import { type BigQuoteRow } from "@tarvo/domain/sales/rep/big-quotes";
import { type VisitCapture } from "@tarvo/domain/sales/visits/visit-capture";
import { type VisitPlan, type VisitPlanItem } from "@tarvo/domain/sales/visits/visit-plan";
import { type VisitPreparation } from "@tarvo/domain/sales/visits/visit-preparation";
import { shiftDate } from "../src/i18n/saudi-time";
import { Refusal } from "./answer";
import { quotations } from "./data/quotations";
import { type Shop, shops } from "./data/shops";
import { namedId } from "./named-id";
import { people } from "./people";

const DAY_MS = 86_400_000;
/** Every customer should see the representative this often. */
const CADENCE_DAYS = 14;
const NEARBY_KM = 3;

export interface StoredVisit {
  salesman: string;
  visit: VisitCapture;
}

/** One visit, whether it was there from the start or came from a phone. */
interface KnownVisit {
  at: string;
  notes: string | null;
  next: { action: string; date: string } | null;
}

/** The representative's customers, visits and quotations. */
export function openSalesDesk(now: () => number) {
  const start = now();
  const visits = new Map<string, StoredVisit>();
  const dayFromStart = (days: number) => riyadhDateOf(new Date(start + days * DAY_MS));

  /** The visits to a customer, the latest first. */
  function visitsOf({ no, visits: past }: Shop): KnownVisit[] {
    const captured = [...visits.values()]
      .filter(({ visit }) => visit.customerNo === no)
      .map(({ visit }): KnownVisit => {
        const { startedAt: at, outcome, notes, nextAction: action, nextActionDate: date } = visit;
        const next = date && { action, date } ? { action, date } : null;
        return { at, notes: [outcome, notes].filter(Boolean).join("\n"), next };
      });
    const earlier = past.map(({ daysAgo, notes, next }): KnownVisit => {
      const date = next && dayFromStart(next.inDays - daysAgo);
      return {
        at: new Date(start - daysAgo * DAY_MS).toISOString(),
        notes,
        next: next && date ? { action: next.action, date } : null,
      };
    });
    return [...captured, ...earlier].sort((one, other) => Date.parse(other.at) - Date.parse(one.at));
  }

  /** The plan's entry for a customer; null if nobody need visit the customer on that day. */
  function planItem(shop: Shop, day: string): VisitPlanItem | null {
    const last = visitsOf(shop)[0];
    const lastDay = last && riyadhDateOf(new Date(last.at));
    if (lastDay === day) return null;
    const dueDate = last ? (last.next?.date ?? shiftDate(lastDay!, CADENCE_DAYS)) : null;
    if (dueDate !== null && dueDate > day) return null;
    const { no, name, nameEn, district, districtEn, pin, known } = shop;
    return {
      customerNo: no,
      name,
      nameEn,
      district,
      districtEn,
      reason: !last ? "never_visited" : last.next ? "follow_up" : "cadence",
      dueDate,
      overdueDays: dueDate === null ? 0 : (Date.parse(day) - Date.parse(dueDate)) / DAY_MS,
      nextAction: last?.next?.action ?? null,
      lat: pin?.[0] ?? null,
      lng: pin?.[1] ?? null,
      known,
    };
  }

  function shopOf(no: string): Shop {
    const shop = shops.find((one) => one.no === no);
    if (!shop) throw new Refusal(404, "not_found", "No such customer");
    return shop;
  }

  return {
    /** Visits from phones, under the ids that the phones gave them. */
    visits,
    shopOf,
    planOf(day: string, limit: number): VisitPlan {
      const due = shops.flatMap((shop) => planItem(shop, day) ?? []);
      const count = (test: (item: VisitPlanItem) => boolean) => due.filter(test).length;
      return {
        date: day,
        counts: {
          total: due.length,
          overdue: count(({ overdueDays }) => overdueDays > 0),
          followUp: count(({ reason }) => reason === "follow_up"),
          neverVisited: count(({ reason }) => reason === "never_visited"),
        },
        items: due.sort((one, other) => other.overdueDays - one.overdueDays).slice(0, limit),
      };
    },
    prepare(no: string, withReceivers: boolean): VisitPreparation {
      const shop = shopOf(no);
      const receivers = shop.receivers.map((receiver) => ({
        id: namedId("receiver", no, receiver.name),
        siteId: namedId("site", no),
        ...receiver,
      }));
      return {
        customer: { ...customerOf(shop), mobile: shop.mobile, ...(withReceivers && { receivers }) },
        visits: visitsOf(shop)
          .slice(0, 5)
          .map(({ at, notes }) => ({ at, notes })),
        nearby: shops
          .flatMap((other) => {
            const distanceKm = other === shop ? null : distance(shop, other);
            return distanceKm === null || distanceKm > NEARBY_KM
              ? []
              : [{ ...customerOf(other), distanceKm }];
          })
          .sort((one, other) => one.distanceKm - other.distanceKm)
          .slice(0, 8),
      };
    },
    /** What is to be followed up today or was so earlier. */
    dueQuotations(): BigQuoteRow[] {
      const today = riyadhDateOf(new Date(now()));
      const owner = people.find(({ role }) => role === "salesman");
      return quotations
        .map(({ source, number, customer, amount, daysAgo, followUpIn }): BigQuoteRow => {
          const { name, nameEn } = shopOf(customer);
          const nextFollowUp = dayFromStart(followUpIn);
          return {
            source,
            id: namedId("quotation", number),
            number,
            customerName: name,
            customerNameEn: nameEn,
            branchCode: owner?.branchCode ?? null,
            quoteDate: dayFromStart(-daysAgo),
            amount,
            ownerId: namedId("employee", owner?.employeeCode ?? ""),
            ownerName: owner?.nameAr ?? null,
            ownerNameEn: owner?.nameEn ?? null,
            nextFollowUp,
            overdue: nextFollowUp < today,
            canLog: true,
          };
        })
        .filter(({ nextFollowUp }) => nextFollowUp <= today);
    },
  };
}

function customerOf({ no, name, nameEn, district, districtEn }: Shop) {
  return { customerNo: no, nameAr: name, nameEn, district, districtEn };
}

function distance({ pin }: Shop, { pin: other }: Shop): number | null {
  if (!pin || !other) return null;
  return haversineKm({ lat: pin[0], lng: pin[1] }, { lat: other[0], lng: other[1] });
}
