import { type DutyRecord } from "../../base/duty-record";
import { isNoticeRead, type NoticeState } from "../../base/notice-state";
import { type Recording } from "../recording/create";

export type NoticeAllows = ReturnType<typeof createNoticeAllows>;

/**
 * Whether a duty may be tracked because the driver has read the tracking notice. After a new version of the notice, a
 * duty that is being tracked may go on until it needs a new grant.
 */
export function createNoticeAllows({ phone }: Recording) {
  return async (duty: DutyRecord, notice: NoticeState): Promise<boolean> => {
    if (isNoticeRead(notice)) return true;
    const hadRead = (notice.flag ?? notice.superseded) === "1";
    return notice.choice === null && hadRead && duty.tracking && (await phone.isRecording()) === true;
  };
}
