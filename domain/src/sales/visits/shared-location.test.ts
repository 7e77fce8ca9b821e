/*
 * Covers three steps of reading a shared location: whether a point lies in Saudi Arabia, which
 * position a text or link holds, and which short map link a text carries. Where a link holds
 * several positions, the rows fix which one wins. Other rows fix which hosts and forms are refused
 * with null.
 */
import { isSaudiLocation } from "./border.ts";
import { parseSharedLocation, shortMapLink } from "./shared-location.ts";

// NaN and a latitude given as text must give false and not throw.
test.each([
  ["Riyadh", 24.7136, 46.6753, true],
  ["the Farasan islands", 16.7, 42.0, true],
  ["Jeddah's port", 21.48, 39.17, true],
  ["the Red Sea", 21.0, 38.5, false],
  ["Qatar", 25.29, 51.53, false],
  ["Jordan", 31.95, 35.93, false],
  ["nowhere", NaN, 46.6753, false],
  ["a text", "24.7136", 46.6753, false],
])("%s lies in Saudi Arabia: %s, %s, %s", (_, lat, lng, inside) => {
  expect(isSaudiLocation({ lat, lng })).toBe(inside);
});

const riyadh = { lat: 24.7136, lng: 46.6753 };
const map = "https://www.google.com/maps/place/X/@24.7136,46.6753,15z";
/**
 * Wraps a text in a chat link. Used twice, it builds a chat link inside a chat link, which both
 * parsers refuse because they open one layer.
 */
const chat = (text: string) => `https://wa.me/?text=${encodeURIComponent(text)}`;

// The marked place after "!3d" and "!4d" wins over "@". In a route the last stop counts, so a last
// stop without a position gives null even though the start has one. In a search "@" is ignored
// unless the link has both the zoom "17z" and `hl`, and a position that was searched for still
// goes before it. "25.29, 51.53" can be read but lies outside the border.
test.each([
  ["24.7136, 46.6753", riyadh],
  ["٢٤٫٧١٣٦، ٤٦٫٦٧٥٣", riyadh],
  ["GEO:24.7136,46.6753?z=15", riyadh],
  ["geo:0,0?q=24.7136,46.6753(Shop)", riyadh],
  ["whatsapp://location?latitude=24.7136&longitude=46.6753", riyadh],
  ["meet me at 24.7136, 46.6753", null],
  [`here: ${map}`, riyadh],
  ["https://maps.google.com.sa/maps?q=24.7136%2C46.6753", riyadh],
  ["https://google.com/maps/@24.7136,46.6753/data=!3d24.7200!4d46.6800", { lat: 24.72, lng: 46.68 }],
  ["https://google.com/maps/dir/24.8,46.8/24.7136,46.6753/@24.75,46.65,13z/data=!4m2!4m1", riyadh],
  ["https://google.com/maps/dir/24.8,46.8/Shop+5/@24.75,46.65,13z", null],
  ["https://google.com/maps/dir/24.8,46.8//@24.75,46.65,13z", null],
  ["https://google.com/maps/search/24.7136,+46.6753/@24.75,46.65,13z?entry=ttu", riyadh],
  ["https://google.com/maps/search/24.7136,+46.6753?entry=tts", riyadh],
  ["https://google.com/maps/search/cement/@24.75,46.65,13z", null],
  ["https://google.com/maps/search/cement/@24.75,46.65,17z?entry=ttu", null],
  ["https://google.com/maps/search/cement/@24.75,46.65,13z?hl=ar", null],
  ["https://google.com/maps/search/%D9%85%D8%AD%D9%84/@24.7136,46.6753,17z?hl=ar", riyadh],
  ["https://google.com/maps/search/24.7136,+46.6753/@24.75,46.65,17z?hl=ar", riyadh],
  ["https://maps.apple.com/place?coordinate=24.7136,46.6753&name=Shop", riyadh],
  ["https://maps.apple.com/?ll=24.75,46.65&q=24.7136,+46.6753", riyadh],
  ["https://maps.apple.com/?ll=24.7136,46.6753&q=Shop", riyadh],
  [chat(map), riyadh],
  [chat(chat(map)), null],
  ["https://api.whatsapp.com/send?lat=24.7136&lng=46.6753", riyadh],
  [map.replace("google.com", "google.com:444"), null],
  [map.replace("www.google.com", "www.google.com.evil.sa"), null],
  [map.replace("www", "user@www"), null],
  [`${map}%zz`, null],
  ["25.29, 51.53", null],
  ["0,0", null],
  ["", null],
])("%s is at %j", (text, position) => {
  expect(parseSharedLocation(text)).toEqual(position);
});

const short = "https://maps.app.goo.gl/AbC_12-x";

// The result is built from origin and path, so "?g_st=iw" is dropped. A trailing dot becomes part
// of the path and breaks the pattern. On goo.gl the path has to start with "/maps/", since that
// host shortens other links too.
test.each([
  [`موقعي ${short}?g_st=iw`, short],
  [short.replace("https", "http"), null],
  [chat(short), short],
  [chat(chat(short)), null],
  ["https://goo.gl/maps/AbC12", "https://goo.gl/maps/AbC12"],
  ["https://goo.gl/AbC12", null],
  [`${short}.`, null],
])("the short map link of %s is %j", (text, link) => {
  expect(shortMapLink(text)).toBe(link);
});
