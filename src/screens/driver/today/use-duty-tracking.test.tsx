import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { act, renderHook } from "@testing-library/react-native";
import { useEffect } from "react";
import { type DutyStatus } from "../../../tracking/base/operations";
import { useDutyTracking } from "./use-duty-tracking";

const NO_EVENTS: [] = [];
const ended: DutyStatus = { active: false, tracking: false, noticeRead: true, endedByItself: true };
const underWay = (ids: string[]) => {
  const trips = ids.map((id) => ({ id, status: "in_progress", stops: [] }) as unknown as TripDetail);
  const data = { date: "2026-03-02", trips, dispatchPhone: null };
  return { days: { [data.date]: { savedAt: 0, fresh: true, data } } };
};

test("a departure, which starts the next shift, has nothing told of the last one, though its trip was never finished", () => {
  const { result, rerender } = renderHook((ids: string[]) => useDutyTracking(underWay(ids), []), {
    initialProps: ["yesterday's"],
  });
  const learn = () => act(() => result.current.learn(ended));
  learn();
  learn();
  expect(result.current.tracked).toBe("start");
  rerender(["yesterday's", "today's"]);
  expect(result.current.tracked).toBeNull();
  learn();
  expect(result.current.tracked).toBe("ended");
});

test("a status that tells nothing new leaves the page alone", () => {
  const draw = jest.fn();
  const day = underWay(["today's"]);
  const { result } = renderHook(() => {
    // Runs each time that React keeps what was drawn.
    useEffect(draw);
    return useDutyTracking(day, NO_EVENTS);
  });
  const learn = () => act(() => result.current.learn({ active: true, tracking: true, noticeRead: true }));
  learn();
  const before = draw.mock.calls.length;
  learn();
  learn();
  expect(draw).toHaveBeenCalledTimes(before);
});
