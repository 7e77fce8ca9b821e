import { displayDistrict } from "@tarvo/domain/foundation/names";
import { type VisitPreparation } from "@tarvo/domain/sales/visits/visit-preparation";
import { Linking, View } from "react-native";
import { sharedLocale } from "../../../i18n/locales";
import { dotted, written } from "../../../i18n/written";
import { Card } from "../../../ui/kit";
import { Button } from "../../../ui/kit/button";
import { systemAlert } from "../../../ui/system-alert";
import { telUrl } from "../../../ui/tel-url";
import { itemName } from "../../../ui/theme/format";
import { useI18n } from "../../../ui/theme/i18n";
import { type VisitPage } from "./use-visits";
import { VisitText } from "./visit-text";

interface VisitPreparationProps extends VisitPage {
  preparation: VisitPreparation;
}

/** What to know of a customer before the visit, and its start. */
export function VisitPreparationPage({ day, state, preparation }: VisitPreparationProps) {
  const { locale, t } = useI18n();
  const { ready, busy } = state;
  const { customer, visits, nearby } = preparation;
  return (
    <>
      <Button variant="secondary" title={t("salesman.back")} disabled={busy} onPress={day.closePreparation} />
      <Card>
        <VisitText heading>{itemName(customer, locale)}</VisitText>
        <VisitText color="textMuted">
          {displayDistrict(customer, sharedLocale(locale)) || t("salesman.unknown")}
        </VisitText>
        <Contact name="" mobile={customer.mobile} />
        {customer.receivers?.map(({ id, name, nameEn, mobile }) => (
          <Contact key={id} name={(locale === "en" && nameEn) || name} mobile={mobile} />
        ))}
        <VisitText heading>{t("salesman.lastVisits")}</VisitText>
        {visits.length === 0 && <VisitText>{t("salesman.noVisits")}</VisitText>}
        {visits.map(({ at, notes }, index) => (
          <View key={index}>
            <VisitText color="textMuted">{at.slice(0, 10)}</VisitText>
            <VisitText>{notes ? written(notes) : t("salesman.noNotes")}</VisitText>
          </View>
        ))}
      </Card>
      <VisitText>{t("salesman.locationExplanation")}</VisitText>
      <Button
        title={t("salesman.start")}
        disabled={!ready || busy}
        onPress={() => void day.start({ withLocation: true })}
      />
      <Button
        variant="secondary"
        title={t("salesman.startWithout")}
        disabled={!ready || busy}
        onPress={() => void day.start({ withLocation: false })}
      />
      <VisitText heading>{t("salesman.nearby")}</VisitText>
      {nearby.length === 0 && <VisitText>{t("salesman.noNearby")}</VisitText>}
      {nearby.map((other) => (
        <Button
          key={other.customerNo}
          variant="secondary"
          title={dotted(
            itemName(other, locale),
            t("salesman.distance", { count: other.distanceKm.toFixed(1) }),
          )}
          disabled={busy}
          onPress={() => void day.openCustomer(other.customerNo)}
        />
      ))}
    </>
  );
}

function Contact({ name, mobile }: { name: string; mobile: string | null }) {
  const { t } = useI18n();
  const text = dotted(name, mobile || t("salesman.noMobile"));
  const url = telUrl(mobile);
  if (!url) return <VisitText>{text}</VisitText>;
  const dial = () => {
    Linking.openURL(url).catch(() => systemAlert(t("driver.safety.dialFailed", { number: mobile })));
  };
  return <Button variant="secondary" title={text} onPress={dial} />;
}
