import { recordName } from "./record-name";

test("names come in the language that the reader shares with the records", () => {
  const truck = { nameAr: "شاحنة", nameEn: "Truck" };
  expect([recordName(truck, "bn"), recordName(truck, "ur")]).toEqual(["Truck", "شاحنة"]);
});
