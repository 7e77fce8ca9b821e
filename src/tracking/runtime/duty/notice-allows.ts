import { type SharedDeps } from "../../base/contracts";
import { deadline, type DutyRecord, isGranted } from "../../base/duty-record";
import { type TrackingGrant } from "../../base/grant";
import { isNoticeRead, type NoticeState } from "../../base/notice-state";
import { type Authority } from "../authority";
import { type Recording } from "../recording/create";

export type NoticeAllows = ReturnType<typeof createNoticeAllows>;

/**
 * Whether a duty may be tracked because the driver has read the tracking notice. After a new version of the notice, a
 * duty that is being tracked may go on until it needs a new grant.
 */
export function createNoticeAllows({ clock }: SharedDeps, authority: Authority, { phone }: Recording) {
  return async (duty: DutyRecord, grant: TrackingGrant | null, notice: NoticeState): Promise<boolean> => {
    if (isNoticeRead(notice)) return true;
    const hadRead = (notice.flag ?? notice.superseded) === "1";
    if (notice.choice !== null || !hadRead || !duty.tracking || !grant) return false;
    const isOver = clock.now() >= Math.min(deadline(duty), grant.expiresAt) || authority.isRevoked(grant);
    if (isOver || !isGranted(duty, grant) || !(await authority.hasConsentMarker(grant))) return false;
    return (await phone.isRecording()) === true;
  };
}
