/*
 * Fills the read orders past 20 trips, reads trip 6 again and adds trip 26, so trip 7 drops out
 * and trip 8 is the oldest left.
 */
import { type ReadOrders, withReadOrder } from "./read-orders";

test("the orders that a driver has read last are kept, and not those of trips long gone", () => {
  let orders: ReadOrders = {};
  for (let trip = 1; trip <= 25; trip += 1) orders = withReadOrder(orders, { id: `trip ${trip}`, stops: [] });
  orders = withReadOrder(orders, { id: "trip 6", stops: [] });
  orders = withReadOrder(orders, { id: "trip 26", stops: [] });
  const kept = Object.keys(orders);
  expect([kept.length, kept.at(0), ...kept.slice(-2)]).toEqual([20, "trip 8", "trip 6", "trip 26"]);
});
