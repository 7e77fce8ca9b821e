import { type Statements } from "../../device/database-lock";
import { createSqliteKv } from "../../services/sql/key-value";
import { choiceKey, dutyNoticeKey } from "./keys";
import { supersededNotice } from "./notice-store";

/** A driver's answers to the duty notice, as stored. */
export interface NoticeState {
  flag: string | null;
  /** The flag of the newest earlier notice. */
  superseded: string | null;
  choice: string | null;
}

export async function readNoticeState(db: Statements, subject: string): Promise<NoticeState> {
  const kv = createSqliteKv(db);
  return {
    flag: await kv.get(dutyNoticeKey(subject)),
    superseded: await supersededNotice(kv, subject),
    choice: await kv.get(choiceKey(subject)),
  };
}

export function isNoticeRead({ flag, choice }: NoticeState): boolean {
  return flag === "1" && choice === "read";
}
