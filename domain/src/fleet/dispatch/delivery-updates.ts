import { RIYADH_TIME_ZONE, riyadhMidnight } from "../../foundation/riyadh-time.ts";
import { memoized } from "../../memo.ts";

export interface DeliveryUpdateDraft {
  booked: string;
  /** Null until the arrival can be told. */
  onWay: string | null;
}

const WORDING = {
  ar: {
    // Names the calendar, since Saudi Arabic alone would write Hijri dates.
    locale: "ar-SA-u-ca-gregory",
    booked: (day: string) => `السلام عليكم، حجزنا لكم التوصيل يوم ${day}. شكراً لكم، فريق ترفو.`,
    onWay: (time: string) => `طلبكم في الطريق، ونتوقّع نوصل حوالي الساعة ${time}. فريق ترفو.`,
  },
  en: {
    locale: "en-GB",
    booked: (day: string) => `Your Tarvo delivery is booked for ${day}.`,
    onWay: (time: string) => `Your Tarvo delivery is on the way. We expect to arrive around ${time}.`,
  },
};

/** What a customer may be sent about a booked delivery and one on its way. */
export function deliveryUpdateDrafts(
  bookedDay: string,
  arrivalAt?: string | Date | null,
): Record<keyof typeof WORDING, DeliveryUpdateDraft> {
  const draft = ({ locale, booked, onWay }: (typeof WORDING)["ar"]): DeliveryUpdateDraft => {
    const { day, time } = formats(locale);
    return {
      booked: booked(day.format(riyadhMidnight(bookedDay))),
      onWay: arrivalAt ? onWay(time.format(new Date(arrivalAt))) : null,
    };
  };
  return { ar: draft(WORDING.ar), en: draft(WORDING.en) };
}

const formats = memoized((locale) => {
  const format = (parts: Intl.DateTimeFormatOptions) =>
    new Intl.DateTimeFormat(locale, { ...parts, timeZone: RIYADH_TIME_ZONE });
  return {
    day: format({ weekday: "long", day: "numeric", month: "long" }),
    time: format({ hour: "numeric", minute: "2-digit" }),
  };
});
