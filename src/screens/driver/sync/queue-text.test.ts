import { translate } from "../../../i18n/translate";
import { canReportSent, nothingWaitingText, type PendingSafety } from "./queue-text";

const t = translate.bind(null, "en");
const healthy = { storageOk: true, rejected: [], unreadable: 0 };

test.each<{ state?: object; safety: PendingSafety; allSent: boolean }>([
  { safety: 0, allSent: true },
  { safety: 2, allSent: false },
  { safety: null, allSent: false },
  { safety: "hidden", allSent: false },
  { state: { storageOk: false }, safety: 0, allSent: false },
  { state: { rejected: [{}] }, safety: 0, allSent: false },
  { state: { unreadable: 1 }, safety: 0, allSent: false },
])(
  "only what is known to be all is called all sent: $state, safety $safety",
  ({ state, safety, allSent }) => {
    const text = nothingWaitingText(t, canReportSent({ ...healthy, ...state }), safety);
    expect(text).toBe(allSent ? "✓ All sent" : t("driver.sync.noneWaiting"));
  },
);
