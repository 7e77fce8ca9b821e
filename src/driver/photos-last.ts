export interface PhotosUnderWay {
  /** Nothing but photos is left of the pass under way. */
  onlyPhotosLeft: boolean;
}

/**
 * Photos take minutes on a weak network, and steps take seconds. So photos stay behind as long as a step waits for its
 * turn, and until today's trips are there or the server won't give them.
 */
export function createPhotosLast(shared: PhotosUnderWay) {
  let waitingSteps = 0;
  let hasTrips = false;
  let putOff = false;
  let owesForce = false;

  return {
    isStepWaiting: () => waitingSteps > 0,
    /** Gives the way to say that the step's turn has come. */
    stepWaits: () => {
      waitingSteps += 1;
      return () => void (waitingSteps -= 1);
    },

    /** Whether the pass sends also what waits after a failure: also when a forced one before it put photos off. */
    beginPass: (force: boolean) => {
      const isForced = force || owesForce;
      putOff = false;
      const end = () => {
        shared.onlyPhotosLeft = false;
        owesForce = isForced && putOff;
      };
      return { isForced, end };
    },
    /** Asked before each photo of a pass. */
    stayBehind: () => {
      shared.onlyPhotosLeft = true;
      const stay = waitingSteps > 0 || !hasTrips;
      putOff ||= stay;
      return stay;
    },

    hasTrips: () => hasTrips,
    /** True when photos waited for it and should go now. */
    tripsCame: () => {
      const isNews = !hasTrips;
      hasTrips = true;
      return isNews && putOff;
    },
    tripsWent: () => void (hasTrips = false),
  };
}
