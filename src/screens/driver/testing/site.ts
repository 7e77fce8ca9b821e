import { id } from "@tarvo/domain/delivery/testing/trip";
import { type StopSite } from "@tarvo/domain/delivery/trips";

/** A site with nothing but a name. */
export const site = (changes: Partial<StopSite> = {}): StopSite => ({
  id: id(800),
  label: "موقع",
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
  ...changes,
});
