import { type StopSite, type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { type StopStatus } from "@tarvo/domain/delivery/vocabulary";

/** A site with nothing but a name. */
export const bareSite: StopSite = {
  id: "5a3e0000-0000-4000-8000-000000000002",
  label: "٢١٧",
  projectName: null,
  address: {
    country: null,
    city: null,
    district: null,
    street: null,
    buildingNo: null,
    additionalNo: null,
    postalCode: null,
    shortAddress: null,
  },
  addressText: null,
  lat: null,
  lng: null,
  accessNotes: null,
  curbNotes: null,
};

/** A made-up stop with the little that many real ones have. */
export function sampleStop(status: StopStatus): TripStop {
  const isAhead = status === "pending" || status === "en_route";
  const address = { ...bareSite.address, city: "3 - الرياض", district: "0" };
  const addressText = status === "en_route" ? "شارع الورش · Workshops Street" : null;
  return {
    id: "5a3e0000-0000-4000-8000-000000000001",
    sequence: 2,
    loadPosition: null,
    status,
    customerNo: "10020030",
    customerName: "ورشة النموذج · Sample Workshop",
    customerMobile: isAhead ? "+966500000000" : null,
    site: isAhead ? { ...bareSite, address, addressText } : null,
    receiver: null,
    contacts: [],
    invoiceNumbers: [],
    deliveryNote: null,
    size: 1,
    requestId: null,
    navigationUrl: null,
    loadedAt: null,
    loadWaiverReason: null,
    arrivedAt: null,
    completedAt: null,
    failureReason: status === "failed" ? "site_closed" : null,
    failureNote: null,
    partial: false,
    receivedBy: status === "delivered" ? "سعيد" : null,
    evidence: {
      items: {
        loading: "missing",
        arrival_gps: "missing",
        delivery_gps: "missing",
        delivery_photo: "missing",
        receiver: "missing",
        signature: "missing",
      },
      completeness: 0,
    },
    replannedFrom: null,
  };
}

/** A trip on the road: one stop served, one on the way, one to come. */
export function sampleTrip(): TripDetail {
  const stops: TripStop[] = [
    { ...sampleStop("delivered"), id: "5a3e0000-0000-4000-8000-000000000003", sequence: 1 },
    sampleStop("en_route"),
    {
      ...sampleStop("pending"),
      id: "5a3e0000-0000-4000-8000-000000000004",
      sequence: 3,
      customerNo: "10020031",
      customerName: "متجر النموذج · Sample Store",
      site: null,
    },
  ];
  return {
    id: "5a3e0000-0000-4000-8000-000000000005",
    date: "2026-01-01",
    status: "in_progress",
    publishedAt: null,
    truck: null,
    driver: null,
    notes: null,
    startedAt: null,
    completedAt: null,
    vehicleClass: null,
    loads: stops.length,
    capacityLoads: null,
    counts: { stops: 3, pending: 2, delivered: 1, failed: 0, skipped: 0, loaded: 0, unpinned: 2 },
    completeness: null,
    stops,
    loadOrder: [],
    loadOrderChanged: false,
    origin: null,
  };
}
