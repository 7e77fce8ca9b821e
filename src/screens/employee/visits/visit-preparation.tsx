/*
 * Shows what is known of one customer before a visit: district, phone numbers, last visits and
 * customers nearby. It only reads `preparation` and hands each decision to `day`, which starts the
 * visit with or without a location, opens a nearby customer in place of this one, or closes the
 * page. `Contact` turns each phone number into a button that dials, or into plain text where no
 * link can be made of it.
 */
import { displayDistrict } from "@tarvo/domain/foundation/names";
import { riyadhDateOf } from "@tarvo/domain/foundation/riyadh-time";
import { type VisitPreparation } from "@tarvo/domain/sales/visits/visit-preparation";
import { Linking, View } from "react-native";
import { sharedLocale } from "../../../i18n/locales";
import { dotted } from "../../../i18n/written";
import { Button, Card, RecordText, TextAsWritten } from "../../../ui/kit";
import { recordName } from "../../../ui/record-name";
import { systemAlert } from "../../../ui/system-alert";
import { telUrl } from "../../../ui/tel-url";
import { useI18n } from "../../../ui/theme/i18n";
import { useWayBack } from "../../../ui/use-way-back";
import { LoadingButton } from "./loading-button";
import { type VisitPage } from "./use-visits";

interface VisitPreparationProps extends VisitPage {
  /**
   * Must be present: the caller shows this page only once a preparation has been read, and the
   * plan otherwise.
   */
  preparation: VisitPreparation;
}

/** What to know of a customer before the visit, and the button that starts the visit. */
export function VisitPreparationPage({ day, state, preparation }: VisitPreparationProps) {
  const { locale, t } = useI18n();
  // Starting a visit needs `ready` as well as an idle page, while going back or opening a nearby
  // customer waits only for `busy`.
  const { ready, busy } = state;
  // `receivers` may be absent, but `visits` and `nearby` must be lists, since their length is
  // read. A distance is cut to one decimal before it goes into the text, so 3.14 reads as 3.1.
  const { customer, visits, nearby } = preparation;
  // The same function serves the back button below, so both ways of leaving end the preparation
  // alike.
  useWayBack(day.closePreparation);
  return (
    <>
      <Button variant="secondary" title={t("salesman.back")} disabled={busy} onPress={day.closePreparation} />
      <Card>
        <RecordText heading size="lg" weight="700">
          {recordName(customer, locale)}
        </RecordText>
        <TextAsWritten tone="muted">
          {displayDistrict(customer, sharedLocale(locale)) || t("salesman.unknown")}
        </TextAsWritten>
        <Contact name="" mobile={customer.mobile} />
        {customer.receivers?.map(({ id, name, nameEn, mobile }) => (
          <Contact key={id} name={(locale === "en" && nameEn) || name} mobile={mobile} />
        ))}
        <TextAsWritten heading size="lg" weight="700">
          {t("salesman.lastVisits")}
        </TextAsWritten>
        {visits.length === 0 && <TextAsWritten>{t("salesman.noVisits")}</TextAsWritten>}
        {visits.map(({ at, notes }, index) => (
          <View key={index}>
            <TextAsWritten tone="muted">{riyadhDateOf(new Date(at))}</TextAsWritten>
            <RecordText>{notes || t("salesman.noNotes")}</RecordText>
          </View>
        ))}
      </Card>
      <TextAsWritten>{t("salesman.locationExplanation")}</TextAsWritten>
      <LoadingButton
        title={t("salesman.start")}
        disabled={!ready || busy}
        onPress={() => day.start({ withLocation: true })}
      />
      <Button
        variant="secondary"
        title={t("salesman.startWithout")}
        disabled={!ready || busy}
        onPress={() => void day.start({ withLocation: false })}
      />
      <TextAsWritten heading size="lg" weight="700">
        {t("salesman.nearby")}
      </TextAsWritten>
      {nearby.length === 0 && <TextAsWritten>{t("salesman.noNearby")}</TextAsWritten>}
      {nearby.map((other) => (
        <LoadingButton
          key={other.customerNo}
          variant="secondary"
          title={dotted(
            recordName(other, locale),
            t("salesman.distance", { count: other.distanceKm.toFixed(1) }),
          )}
          disabled={busy}
          onPress={() => day.openCustomer(other.customerNo)}
        />
      ))}
    </>
  );
}

/**
 * The customer's own number comes with an empty name, since the card's heading already says whose
 * it is. Receivers come with theirs, in English where the app is in English and such a name
 * exists.
 */
function Contact({ name, mobile }: { name: string; mobile: string | null }) {
  const { t } = useI18n();
  // An empty number is replaced just like null, so the line never ends in a blank.
  const text = dotted(name, mobile || t("salesman.noMobile"));
  const url = telUrl(mobile);
  if (!url) return <TextAsWritten>{text}</TextAsWritten>;
  // `openURL` rejects when the phone can't open the link. The alert then gives the number, so that
  // it can be dialled by hand. Without the catch the tap would seem to do nothing.
  const dial = () => {
    Linking.openURL(url).catch(() => systemAlert(t("driver.safety.dialFailed", { number: mobile })));
  };
  // The visible title is only a name and a number, so the label for screen readers puts the action
  // before it.
  const label = `${t("driver.stop.call")}: ${text}`;
  return <Button variant="secondary" title={text} accessibilityLabel={label} onPress={dial} />;
}
