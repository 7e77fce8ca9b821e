import { type Statements } from "../../device/database";
import { driverEntry, PREFIX } from "./keys";

/** A driver's answers to the tracking notice, as stored. */
export interface NoticeState {
  flag: string | null;
  /** The flag of the newest earlier notice. */
  superseded: string | null;
  choice: string | null;
}

/** SQL for the columns of a state; `subject` is an expression. */
export const noticeColumns = (subject: string) => `
  ${driverEntry(PREFIX.dutyNotice, subject)} AS flag,
  coalesce(
    ${driverEntry(PREFIX.pilotNotice, subject)},
    ${driverEntry(PREFIX.previousNotice, subject)},
    ${driverEntry(PREFIX.earlierNotice, subject)}
  ) AS superseded,
  ${driverEntry(PREFIX.noticeChoice, subject)} AS choice`;

export async function readNoticeState(db: Statements, subject: string): Promise<NoticeState> {
  return (await db.first<NoticeState>(`SELECT ${noticeColumns("?1")}`, [subject]))!;
}

export function isNoticeRead({ flag, choice }: NoticeState): boolean {
  return flag === "1" && choice === "read";
}
