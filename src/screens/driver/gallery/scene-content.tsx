import { TodayLoading } from "../today/today-loading";
import { CrashSample } from "./crash-sample";
import { FinishSample } from "./finish-sample";
import { MessageSample } from "./message-sample";
import { type Scene, type ShowScene } from "./scenes";
import { ShiftSample } from "./shift-sample";
import { StopOutcomePreview } from "./stop-outcome-preview";
import { DaySample, LoadSample, StopSample } from "./stop-scenes";

interface SceneContentProps {
  scene: Scene;
  show: ShowScene;
  /** The scene to which the sample forms lead back. */
  origin: Scene;
  onDrawing(drawing: boolean): void;
}

export function SceneContent({ scene, show, origin, onDrawing }: SceneContentProps) {
  switch (scene) {
    case "driver.day.today":
      return <DaySample show={show} />;
    case "common.loading":
      return <TodayLoading />;
    case "driver.load.heading":
      return <LoadSample />;
    case "driver.load.allLoaded":
      return <LoadSample allLoaded />;
    case "driver.stopStatus.pending":
      return <StopSample status="pending" show={show} />;
    case "driver.stopStatus.en_route":
      return <StopSample status="en_route" show={show} />;
    case "driver.stopStatus.arrived":
      return <StopSample status="arrived" show={show} />;
    case "driver.stopStatus.delivered":
      return <StopSample status="delivered" show={show} />;
    case "driver.stopStatus.failed":
      return <StopSample status="failed" show={show} />;
    case "driver.stopStatus.skipped":
      return <StopSample status="skipped" show={show} />;
    case "driver.handover.title":
    case "driver.stop.fail":
    case "driver.failure.pickReason":
      return <StopOutcomePreview scene={scene} show={show} origin={origin} onDrawing={onDrawing} />;
    case "driver.duty.read":
    case "driver.duty.off":
    case "driver.duty.on":
    case "driver.duty.trackingOff":
      return <ShiftSample scene={scene} show={show} />;
    case "driver.safety.question":
    case "driver.safety.answeredOk":
    case "driver.safety.answeredHelp":
    case "driver.safety.alertQueued":
    case "driver.safety.alertSent":
      return <CrashSample scene={scene} show={show} />;
    case "driver.finish.title":
    case "driver.safety.olderSummary":
    case "driver.finish.waitUndo":
    case "driver.finish.confirmTitle":
    case "driver.trip.finished":
      return <FinishSample scene={scene} show={show} />;
    case "driver.noTrips.title":
    case "driver.noCache.title":
    case "driver.offline":
    case "driver.loadError":
    case "driver.crash.title":
    case "driver.help.contacts":
      return <MessageSample scene={scene} show={show} />;
  }
}
