/*
 * Stops the duty's sensors at one microtask after another while they are still starting, and
 * expects no listener to be left each time. The simulated phone's sensors are wrapped so that a
 * set holds the stop function of each listener that is running.
 */
import { createDutyMotionAccumulator } from "@tarvo/domain/delivery/duty-motion";
import { microtasks } from "../../../standin/testing/random-day";
import { type MotionSensor } from "../../device/motion-sensors";
import { createSimulatedPhone } from "../../device/simulated/phone";
import { dutySensorOps } from "./duty-sensors";
import { type Runtime } from "./runtime";

test("no sensor is listened to after the shift, wherever its end meets the start of listening", async () => {
  const phone = createSimulatedPhone().restart();
  const listening = new Set<object>();
  const counted = <Reading>(sensor: MotionSensor<Reading> | undefined) =>
    sensor && {
      ...sensor,
      listen: (hear: (reading: Reading) => void) => {
        const stop = sensor.listen(hear);
        listening.add(stop);
        return () => {
          listening.delete(stop);
          stop();
        };
      },
    };
  const motionSensors = async () => {
    const { accelerometer, gyroscope, deviceMotion } = await phone.motionSensors();
    return {
      accelerometer: counted(accelerometer),
      gyroscope: counted(gyroscope),
      deviceMotion: counted(deviceMotion),
    };
  };
  const rt = { deps: { ...phone, motionSensors }, intervalMotion: createDutyMotionAccumulator() };
  const sensors = dutySensorOps(rt as unknown as Runtime);
  // Each round starts afresh and stops one microtask later than the round before. Awaiting the
  // start sets `done` in any case, so it is put back to what it was before the stop; the loop ends
  // with the first round whose start had finished by then.
  for (let moment = 0, done = false; !done; moment += 1) {
    const starting = sensors.dutySensors("duty", false, true, Infinity).then(() => (done = true));
    await microtasks(moment);
    const wasDone: boolean = done;
    sensors.stopDutySensors();
    await starting;
    expect({ moment, listening: listening.size }).toEqual({ moment, listening: 0 });
    done = wasDone;
  }
});
