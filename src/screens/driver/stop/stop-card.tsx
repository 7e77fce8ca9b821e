/*
 * Draws one stop as a card, from its status at the top to its invoices and contacts at the bottom.
 * The card holds one piece of state, the id of the opened stop, and hands the result to the
 * smaller components here, which keep none. Which links, contacts and notes exist is decided in
 * stop-view from the stop and the card's form, so the shortcuts and the details follow the same
 * rules. A tap on a link goes out through `openLinks`, while a tap on the details button comes
 * back through `onToggle`.
 */
import { type TripStop } from "@tarvo/domain/delivery/trips";
import { memo, type Ref, useState } from "react";
import { StyleSheet, View } from "react-native";
import { isOpenStop } from "../../../driver/trips";
import { addressLine, customerLabel, driverRecordName } from "../../../i18n/display";
import { written } from "../../../i18n/written";
import {
  AdaptedText,
  Card,
  IconChip,
  layout,
  NoteLine,
  Notice,
  Opened,
  RecordText,
  TextAsWritten,
} from "../../../ui/kit";
import { useI18n, useT } from "../../../ui/theme/i18n";
import { spacing } from "../../../ui/theme/tokens";
import { InvoiceNumbers } from "../invoice-numbers";
import { ContactRow, type OpenLinks } from "./contact-row";
import { navigationUrls } from "./links";
import { openFirst } from "./open-links";
import { StopShortcut } from "./stop-shortcut";
import { StopStatusSlab } from "./stop-status-slab";
import {
  cardContacts,
  cardLinks,
  failureLabel,
  hasDetails,
  roleLabel,
  firstTry,
  siteTitle,
  type StopCardForm,
  stopNotes,
} from "./stop-view";

/**
 * The card is memoized with a shallow comparison, so a caller that passes a new `stop` object, ref
 * or function on each render makes it draw again.
 */
interface StopCardProps {
  stop: TripStop;
  /** The stop's number among the `total` that count; null for a skipped stop. */
  position: number | null;
  total: number;
  /** Shows all details at once, for the stop that the driver has opened in the list of all stops. */
  full?: boolean;
  /** Marks the stop that the driver is working on. */
  highlight?: boolean;
  /** The part of the card that says where to go, what to mind there and whom to call. */
  facts?: Ref<View>;
  /**
   * Gets the links in the order in which to try them; a test can pass its own function to see what
   * would open.
   */
  openLinks?: OpenLinks;
}

/**
 * What a driver needs to know of a stop, the same on every screen. The card isn't drawn again while only a countdown
 * moves.
 */
export const StopCard = memo(function StopCard({
  stop,
  position,
  total,
  full = false,
  highlight = false,
  facts,
  openLinks = openFirst,
}: StopCardProps) {
  const { t, locale } = useI18n();
  // The id of the stop whose details are open, since this card may soon show the next stop, whose details begin closed.
  const [openedStop, setOpenedStop] = useState<string | null>(null);
  // Comparing ids closes the details without an effect: with stop 1 opened, a redraw with stop 2
  // compares two different ids and gives false at once, with no frame that shows the wrong
  // contacts.
  const opened = openedStop === stop.id;
  const form = full ? "full" : "compact";
  const site = siteTitle(stop, t, locale);
  const address = addressLine(stop.site, locale);
  // Asks for the navigation links directly instead of through `cardLinks`, which leaves out the
  // map while a stop is pending. The driver thus learns of a missing location before he departs. A
  // closed stop gives no warning, since nobody has to find it any more.
  const lost = isOpenStop(stop) && navigationUrls(stop, "android").length === 0;
  return (
    <Card tone={highlight ? "primary" : undefined}>
      <StopStatusSlab status={stop.status} />
      <StopMarks stop={stop} position={position} total={total} />
      <View style={layout.stack}>
        <RecordText heading size="xl" weight="700">
          {customerLabel(stop, t, locale)}
        </RecordText>
        <View ref={facts} collapsable={false} style={styles.facts}>
          <View style={layout.stack}>
            {site !== "" && <TextAsWritten weight="600">{site}</TextAsWritten>}
            {address !== "" && <RecordText tone="muted">{address}</RecordText>}
          </View>
          <StopOutcome stop={stop} />
          <SecondTry stop={stop} />
          {lost && <Notice tone="danger">{t("driver.stop.noLocation")}</Notice>}
          <StopNotes stop={stop} />
          <StopShortcuts
            stop={stop}
            form={form}
            opened={opened}
            onToggle={() => setOpenedStop(opened ? null : stop.id)}
            openLinks={openLinks}
          />
        </View>
      </View>
      {full && <StopDetails stop={stop} form={form} openLinks={openLinks} />}
      {!full && opened && (
        <Opened style={styles.opened}>
          <StopDetails stop={stop} form={form} openLinks={openLinks} />
        </Opened>
      )}
    </Card>
  );
});

/**
 * The number is left out for a null position only. The curb chip goes with open stops, while the
 * partial chip depends on the stop's own flag and can stay after the stop is closed.
 */
function StopMarks({ stop, position, total }: Pick<StopCardProps, "stop" | "position" | "total">) {
  const t = useT();
  return (
    <View style={layout.wrap}>
      {position !== null && (
        <AdaptedText size="sm" tone="muted" weight="600">
          {t("driver.stop.position", { n: position, total })}
        </AdaptedText>
      )}
      {isOpenStop(stop) && (
        <IconChip
          icon="↔"
          label={t("driver.stop.curbOnly")}
          title={t("driver.sheet.curb.title")}
          body={t("driver.sheet.curb.body")}
        />
      )}
      {stop.partial && <IconChip icon="half" label={t("driver.stop.partial")} />}
    </View>
  );
}

function SecondTry({ stop }: { stop: TripStop }) {
  const { t, locale } = useI18n();
  // Null unless the stop is open and was planned again from an earlier one, and then nothing is
  // drawn. The fields `date` and `why` fill the placeholders of the sheet's text, so renaming them
  // means changing the translations too.
  const earlier = firstTry(stop, t, locale);
  return (
    earlier && (
      <View style={layout.wrap}>
        <IconChip
          icon="again"
          label={t("driver.stop.secondTry")}
          title={t("driver.sheet.secondTry.title")}
          body={t("driver.sheet.secondTry.body", earlier)}
        />
      </View>
    )
  );
}

/**
 * Speaks only for delivered and failed stops; for every other status the slab above says enough. A
 * missing recipient becomes an empty name, and a failure reason outside the vocabulary reads as
 * "other".
 */
function StopOutcome({ stop: { status, receivedBy, failureReason } }: { stop: TripStop }) {
  const { t } = useI18n();
  if (status === "delivered") {
    return (
      <AdaptedText tone="success" weight="600">
        {t("driver.stop.done", { name: receivedBy ?? "" })}
      </AdaptedText>
    );
  }
  if (status !== "failed") return null;
  return (
    <AdaptedText tone="danger" weight="600">
      {t("driver.stop.failed", { reason: failureLabel(t, failureReason) })}
    </AdaptedText>
  );
}

function StopNotes({ stop }: { stop: TripStop }) {
  const { t } = useI18n();
  const notes = stopNotes(stop, t);
  // The notes come with the most urgent first, so the card shows that one and leaves the rest to
  // the sheet. An empty list makes `first` undefined.
  const [first] = notes;
  if (!first) return null;
  // Each label gets a line of its own, so two notes become four lines or more: label, text, label,
  // text. A label on the same line as its note could upset the direction of a note in another
  // language.
  const all = notes.map(({ label, text }) => `${label}:\n${written(text)}`).join("\n");
  return <NoteLine {...first} title={t("driver.sheet.stopNotes.title")} body={all} />;
}

/**
 * The `title` is the short text under the icon and the `label` is what a screen reader says. The
 * keys must cover each icon that `cardLinks` can return, since the row looks both texts up by
 * icon.
 */
const SHORTCUTS = {
  map: { title: "driver.stop.mapShort", label: "driver.stop.navigateAgain" },
  call: { title: "driver.stop.call", label: "driver.stop.call" },
  whatsapp: { title: "driver.stop.whatsapp", label: "driver.stop.whatsapp" },
} as const;

interface StopShortcutsProps {
  stop: TripStop;
  form: StopCardForm;
  opened: boolean;
  onToggle(): void;
  openLinks: OpenLinks;
}

function StopShortcuts({ stop, form, opened, onToggle, openLinks }: StopShortcutsProps) {
  const { t } = useI18n();
  // The full form gets the map at most, because its contact rows already offer the calls. The
  // compact form can also get a call and a chat, which with the details button makes four.
  const shortcuts = cardLinks(stop, form);
  // A full card shows its details anyway and needs no button for them. On a compact card the
  // button appears only when there is something behind it.
  const canOpen = form === "compact" && hasDetails(stop);
  // An empty row would still take up the gap that its parent puts between children.
  if (shortcuts.length === 0 && !canOpen) return null;
  return (
    <View style={styles.shortcuts}>
      {shortcuts.map(({ icon, links }) => (
        <StopShortcut
          key={icon}
          icon={icon}
          title={t(SHORTCUTS[icon].title)}
          accessibilityLabel={t(SHORTCUTS[icon].label)}
          onPress={() => void openLinks(links)}
        />
      ))}
      {canOpen && (
        <StopShortcut
          icon={opened ? "collapse" : "details"}
          // In two lines, so that the button stays in its row on a small phone.
          title={opened ? t("driver.stop.hideDetails").replace(" ", "\n") : t("driver.stop.detailsShort")}
          accessibilityLabel={t(opened ? "driver.stop.hideDetails" : "driver.stop.details")}
          expanded={opened}
          onPress={onToggle}
        />
      )}
    </View>
  );
}

interface StopDetailsProps {
  stop: TripStop;
  form: StopCardForm;
  openLinks: OpenLinks;
}

function StopDetails({ stop, form, openLinks }: StopDetailsProps) {
  const { t, locale } = useI18n();
  // The compact form lists one contact at most, and the customer only if there is no contact. The
  // full form lists everybody, plus the customer while the stop is open and has a customer number.
  const { listed, customer } = cardContacts(stop, form);
  return (
    <>
      {stop.invoiceNumbers.length > 0 && (
        <InvoiceNumbers label={t("driver.stop.invoices")} numbers={stop.invoiceNumbers} />
      )}
      {listed.map((contact) => (
        <ContactRow
          key={contact.id}
          name={driverRecordName(contact, locale)}
          role={roleLabel(t, contact.role)}
          mobile={contact.mobile}
          canSign={contact.canSign}
          openLinks={openLinks}
        />
      ))}
      {customer && (
        <ContactRow
          name={customerLabel(stop, t, locale)}
          role={t("driver.role.customer")}
          mobile={stop.customerMobile}
          canSign={false}
          openLinks={openLinks}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  opened: { gap: 12 },
  facts: { gap: 12 },
  shortcuts: {
    flexDirection: "row",
    flexWrap: "wrap",
    rowGap: spacing.sm,
    // Wider than the card's text, so that all four shortcuts fit into one row on a small phone.
    marginHorizontal: -spacing.sm,
  },
});
