/*
 * Turns the contact found for a trip into a button that dials dispatch, with separate buttons for
 * the two emergency numbers. The hook holds the dialling state, and its result is spread into both
 * components, so one failed number reaches each of them. A contact's phone takes part together
 * with the fallback in building the link, and without a link a text replaces the dispatch button.
 */
import { Fragment } from "react";
import { driverRecordName } from "../../../i18n/display";
import { useBusy } from "../../../ui/busy";
import { useDialler } from "../../../ui/dial";
import { DialFailure } from "../../../ui/dial-failure";
import { AdaptedText, Button } from "../../../ui/kit";
import { useI18n, useT } from "../../../ui/theme/i18n";
import { crashDispatchUrl } from "../stop/links";
import { useDispatchContact } from "./use-dispatch-contact";

/** Calls the dispatcher on duty for a trip, or else the `fallback`, and the emergency numbers. */
export function useDispatchCalls(subject: string, trip: string | null, fallback: string | null) {
  const { locale } = useI18n();
  const { contact, resolveForCall } = useDispatchContact(subject, trip);
  const { failedNumber, dial } = useDialler();
  const { busy: calling, run } = useBusy();

  const urlFor = (phone: string | null | undefined) => crashDispatchUrl(phone, fallback);
  // The contact on show decides only whether there is a button; the press looks the number up
  // again.
  const url = urlFor(contact?.phone);
  const callDispatch = () =>
    run(async () => {
      // Waits for a fresh answer before dialling, since the dispatcher on duty may have changed
      // since the last draw. Running inside `run` keeps the button disabled through both the
      // lookup and the dialling.
      const current = urlFor((await resolveForCall())?.phone);
      if (current) await dial(current);
    });
  return {
    name: contact?.name || contact?.nameEn ? driverRecordName(contact, locale) : "",
    canCall: url !== null,
    calling,
    callDispatch,
    dial,
    failed: [url?.replace("tel:", ""), "911", "997"].find((number) => number === failedNumber),
  };
}

type DispatchCalls = ReturnType<typeof useDispatchCalls>;

export function DispatchButton({ name, canCall, calling, callDispatch, failed }: DispatchCalls) {
  const t = useT();
  if (!canCall) return <AdaptedText size="sm">{t("driver.safety.noDispatch")}</AdaptedText>;
  return (
    <>
      <Button
        title={name ? t("driver.safety.callNamed", { name }) : t("driver.callDispatch")}
        variant="secondary"
        disabled={calling}
        onPress={() => void callDispatch()}
      />
      {failed && !isEmergency(failed) && <DialFailure number={failed} />}
    </>
  );
}

const EMERGENCY = [
  { number: "911", title: "driver.safety.emergency911" },
  { number: "997", title: "driver.safety.ambulance997" },
] as const;

/**
 * If dispatch's own number is 911, a failed call would match both buttons; this leaves the failure
 * message to the emergency button, so that it appears once.
 */
const isEmergency = (called: string) => EMERGENCY.some(({ number }) => number === called);

interface EmergencyButtonsProps {
  dial(url: string): unknown;
  /** The number for which the phone's dialler did not open. */
  failed?: string;
}

export function EmergencyButtons({ dial, failed }: EmergencyButtonsProps) {
  const t = useT();
  return EMERGENCY.map(({ number, title }) => (
    <Fragment key={number}>
      <Button title={t(title)} variant="secondary" onPress={() => void dial(`tel:${number}`)} />
      {failed === number && <DialFailure number={number} />}
    </Fragment>
  ));
}
