import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { View } from "react-native";
import { written } from "../../i18n/written";
import { layout, NoteLine, RecordText, ToneChip } from "../../ui/kit";
import { recordName } from "../../ui/record-name";
import { useI18n } from "../../ui/theme/i18n";
import { SegmentedTripProgress } from "./trip-progress";

/** The truck's name, the trip's status and how many of its stops are done. */
export function TripHeading({ trip }: { trip: TripDetail }) {
  const { t, locale } = useI18n();
  return (
    <View style={layout.stack}>
      <View style={layout.wrap}>
        <RecordText heading size="lg" weight="700" style={layout.rest}>
          {trip.truck ? recordName(trip.truck, locale) : t("driver.trip.title")}
        </RecordText>
        <ToneChip tone={trip.status === "completed" ? "success" : "primary"}>
          {t(`driver.tripStatus.${trip.status}`)}
        </ToneChip>
      </View>
      <SegmentedTripProgress trip={trip} />
    </View>
  );
}

/** Dispatch's note about the whole trip. */
export function TripNotes({ notes }: Pick<TripDetail, "notes">) {
  const { t } = useI18n();
  const title = t("driver.trip.notes");
  return notes && <NoteLine label={title} text={notes} title={title} body={written(notes)} />;
}
