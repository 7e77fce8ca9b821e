/*
 * Checks what an arrival event carries and when the driver is asked about the pin, on plain data
 * without a screen.
 */
import { id, stop } from "@tarvo/domain/delivery/testing/trip";
import { site } from "../testing/site";
import { arrivalStep, asksForPin } from "./arrival";

/**
 * The longitude is missing, to show that an incomplete pin is passed on as it was saved.
 */
const atSite = stop(1, { site: site({ lat: 24.7, lng: null }) });

test("an arrival carries the driver's answer about the saved pin, if he gave one", () => {
  const arrival = { type: "stop.arrived", tripId: id(900), stopId: id(1) };
  expect(arrivalStep(id(900), atSite, null)).toEqual(arrival);
  // This stop has no site, so the answer is dropped.
  expect(arrivalStep(id(900), stop(1), "confirm")).toEqual(arrival);
  expect(arrivalStep(id(900), atSite, "correct")).toEqual({
    ...arrival,
    siteCheck: { siteId: atSite.site?.id, action: "correct", savedLat: 24.7, savedLng: null },
  });
});

test("the pin is asked for until the arrival is recorded, wherever that happens", () => {
  expect(asksForPin(atSite, atSite.id)).toBe(true);
  expect(asksForPin(atSite, id(2))).toBe(false);
  // Once the stop has arrived, its actions no longer include "here".
  expect(asksForPin({ ...atSite, status: "arrived" }, atSite.id)).toBe(false);
});
