import { microtasks } from "../../../../standin/testing/random-day";
import { type MotionSensor } from "../../../device/motion-sensors";
import { createSimulatedPhone } from "../../../device/simulated/phone";
import { createMovement } from "./movement";
import { createSensors } from "./sensors";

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
  const drive = { motion: () => undefined };
  const sensors = createSensors({ ...phone, motionSensors }, createMovement(), drive);
  const duty = { id: "duty", trip: "trip", started: phone.clock.now(), finished: null };
  for (let moment = 0, done = false; !done; moment += 1) {
    const starting = sensors.listenFor(duty, { expiresAt: Infinity }, false).then(() => (done = true));
    await microtasks(moment);
    const wasDone: boolean = done;
    sensors.stop();
    await starting;
    expect({ moment, listening: listening.size }).toEqual({ moment, listening: 0 });
    done = wasDone;
  }
});
