import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { z } from "zod";
import { type KvStore } from "../services/sql/key-value";
import { readRecord } from "../services/sql/stored-record";
import { orderOf } from "./trips";

const KEY = "driver:readOrder";
/** More trips than a driver has at one time. */
const TRIPS_KEPT = 20;

const ReadOrdersSchema = z.record(z.string(), z.string());

/** By trip, the order of its stops when the driver last closed the message that they have a new one. */
export type ReadOrders = Readonly<z.infer<typeof ReadOrdersSchema>>;

export async function loadReadOrders(kv: Pick<KvStore, "get">): Promise<ReadOrders> {
  return readRecord(ReadOrdersSchema, await kv.get(KEY)) ?? {};
}

export async function saveReadOrders(kv: Pick<KvStore, "set">, orders: ReadOrders): Promise<void> {
  await kv.set(KEY, JSON.stringify(orders));
}

export function withReadOrder(orders: ReadOrders, trip: Pick<TripDetail, "id" | "stops">): ReadOrders {
  const others = Object.entries(orders).filter(([id]) => id !== trip.id);
  return Object.fromEntries([...others, [trip.id, orderOf(trip)]].slice(-TRIPS_KEPT));
}
