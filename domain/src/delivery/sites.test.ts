import { complaints } from "../testing/complaints.ts";
import {
  ContactCreateSchema,
  DispatchCustomersQuerySchema,
  SiteCreateSchema,
  SiteUpdateSchema,
} from "./sites.ts";
import { VehicleCreateSchema, VehicleUpdateSchema } from "./vehicles.ts";

const site = { customerNo: "C-1", label: "Villa" };
const both = "lng: Give both latitude and longitude, or neither";
const together = "lng: Change latitude and longitude together";

test.each([
  [{}, []],
  [{ lat: null }, []],
  [{ lat: 24.7 }, [both]],
  [{ lat: 24.7, lng: 46.7 }, []],
])("a new site with %j", (pin, expected) => {
  expect(complaints(SiteCreateSchema, { ...site, ...pin })).toEqual(expected);
});

test.each([
  [{}, []],
  [{ lat: null, lng: null }, []],
  [{ lat: 24.7 }, [together]],
  [{ lat: null }, [together, both]],
  [{ lng: 46.7 }, [together]],
  [{ lat: null, lng: 46.7 }, [both]],
])("a site changed by %j", (pin, expected) => {
  expect(complaints(SiteUpdateSchema, pin)).toEqual(expected);
});

test("a site's country is not for the request to say", () => {
  expect(complaints(SiteCreateSchema, { ...site, country: "SA" })).toHaveLength(1);
});

test.each([
  ["+966 50-123 4567", []],
  ["12345", ["mobile: Invalid mobile number"]],
  ["٠٥٠١٢٣٤٥٦٧", ["mobile: Invalid mobile number"]],
])("a contact with the mobile %s", (mobile, expected) => {
  expect(complaints(ContactCreateSchema, { customerNo: "C-1", name: "سالم", role: "guard", mobile })).toEqual(
    expected,
  );
});

test("customers are searched twenty at a time, fifty at most", () => {
  expect(DispatchCustomersQuerySchema.parse({})).toEqual({ limit: 20 });
  expect(DispatchCustomersQuerySchema.parse({ limit: "7" })).toEqual({ limit: 7 });
  expect(complaints(DispatchCustomersQuerySchema, { limit: "51" })).toHaveLength(1);
});

test("a vehicle's usual driver is cleared by an update, not left empty at first", () => {
  const vehicle = {
    code: "T1",
    nameAr: "شاحنة",
    nameEn: "Truck",
    vehicleClass: "pickup",
    capacityLoads: 2.5,
  };
  expect(complaints(VehicleCreateSchema, vehicle)).toEqual([]);
  expect(complaints(VehicleCreateSchema, { ...vehicle, usualDriverCode: null })).toHaveLength(1);
  expect(complaints(VehicleUpdateSchema, { usualDriverCode: null })).toEqual([]);
  for (const nothing of [{}, { isActive: undefined }]) {
    expect(complaints(VehicleUpdateSchema, nothing)).toEqual([": Provide at least one field"]);
  }
});
