/*
 * Holds the thumbnail pattern to its edges: ids have 6 to 20 characters and a slash behind them,
 * and the dot in the host matches no other character.
 */
import { youtubeVideoId, youtubeWatchUrl } from "./media-vocabulary.ts";

test.each([
  ["https://img.youtube.com/vi/dQw4_9Wg-cQ/hqdefault.jpg", "dQw4_9Wg-cQ"],
  ["http://i.ytimg.com/vi/abcdef/0.jpg", "abcdef"],
  ["https://i.ytimg.com/vi/abcde/0.jpg", null],
  [`https://i.ytimg.com/vi/${"a".repeat(21)}/0.jpg`, null],
  ["https://i.ytimg.com/vi/abcdef", null],
  ["https://iXytimg.com/vi/abcdef/0.jpg", null],
  [" https://i.ytimg.com/vi/abcdef/0.jpg", null],
  [youtubeWatchUrl("abcdef"), null],
])("the link %s shows the video %p", (link, id) => {
  expect(youtubeVideoId(link)).toBe(id);
});
