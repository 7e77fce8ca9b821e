/*
 * Checks when photos have to wait and how a forced pass hands its force on. `shared` is returned
 * as well, since `onlyPhotosLeft` shows only there.
 */
import { createPhotosLast } from "./photos-last";

function setUp() {
  const shared = { onlyPhotosLeft: false };
  return { shared, photos: createPhotosLast(shared) };
}

test("photos stay behind a waiting step and until today's trips are there", () => {
  const { shared, photos } = setUp();
  const pass = photos.beginPass(false);
  expect(photos.stayBehind()).toBe(true);
  expect(shared.onlyPhotosLeft).toBe(true);
  pass.end();
  expect(shared.onlyPhotosLeft).toBe(false);

  // True because the pass above put a photo off; the second call brings no news.
  expect(photos.tripsCame()).toBe(true);
  expect(photos.tripsCame()).toBe(false);
  expect(photos.stayBehind()).toBe(false);

  const begin = photos.stepWaits();
  expect(photos.stayBehind()).toBe(true);
  begin();
  expect(photos.stayBehind()).toBe(false);
  photos.tripsWent();
  expect(photos.stayBehind()).toBe(true);
});

test("the driver's own wish to send reaches photos that its pass had to put off", () => {
  const { photos } = setUp();
  const forced = photos.beginPass(true);
  // Trips are not there yet, so this puts photos off and makes `end` owe a forced pass.
  photos.stayBehind();
  forced.end();
  photos.tripsCame();

  const next = photos.beginPass(false);
  expect(next.isForced).toBe(true);
  expect(photos.stayBehind()).toBe(false);
  next.end();
  // The pass before put nothing off, so the debt is paid.
  expect(photos.beginPass(false).isForced).toBe(false);
});
