import { type TripStop } from "@tarvo/domain/delivery/trips";
import { isLate } from "../../../driver/closing";
import { useCore } from "../../../ui/core";
import { Field } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";

interface NoteFieldProps {
  label: string;
  value: string;
  onChangeText(text: string): void;
  required?: boolean;
}

/** A field for a few sentences to dispatch. */
export function NoteField(props: NoteFieldProps) {
  return <Field {...props} maxLength={500} multiline />;
}

interface LateReasonFieldProps extends Pick<NoteFieldProps, "onChangeText"> {
  stop: TripStop;
  value: string | undefined;
}

/** Asks why the goods come late; shown only if they were promised for an earlier day. */
export function LateReasonField({ stop, value = "", onChangeText }: LateReasonFieldProps) {
  const { clock } = useCore().phone;
  const t = useT();
  if (!isLate(stop, clock.now())) return null;
  return <NoteField label={t("driver.handover.lateReason")} value={value} onChangeText={onChangeText} />;
}
