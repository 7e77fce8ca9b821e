/*
 * Draws one customer's goods in the load list: a tappable area that asks for a photo, and a corner
 * button for goods that get none. The row keeps no state of its own; which menu is open comes in
 * through `menu`, and each tap goes back to the parent through a callback with the stop. The menu
 * leads from two choices to either the waiver reasons or the dispatch buttons. Once the goods are
 * done, the menu and its button disappear and the tap is switched off.
 */
import { type TripStop } from "@tarvo/domain/delivery/trips";
import { LOAD_WAIVER_REASONS, type LoadWaiverReason } from "@tarvo/domain/delivery/vocabulary";
import { memo, type ReactNode } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { type LoadRow } from "../../../driver/load-list";
import { customerLabel } from "../../../i18n/display";
import { type Translate } from "../../../i18n/translate";
import { AdaptedText, Button, Card, Opened, RecordText, ToneChip, useCountedModal } from "../../../ui/kit";
import { Glyph } from "../../../ui/theme/glyph";
import { useI18n, useT } from "../../../ui/theme/i18n";
import { marks } from "../../../ui/theme/marks";
import { useTheme } from "../../../ui/theme/theme";
import { minTouchTarget, radius, spacing } from "../../../ui/theme/tokens";
import { InvoiceNumbers } from "../invoice-numbers";
import { loadWaiverLabel, siteName } from "../stop/stop-view";

/** The menus of a row, for goods that the driver doesn't photograph. */
export type LoadRowMenu = "menu" | "waive" | "notOnTruck";

interface LoadRowCardProps {
  row: LoadRow;
  total: number;
  /** Whether these goods are to be loaded next. */
  armed: boolean;
  /** If these goods are next: the stop whose goods were handled last. */
  after: string | null;
  /**
   * Blocks the photo and the waiver reasons; the menus can still be opened and closed.
   */
  busy: boolean;
  menu: LoadRowMenu | null;
  /**
   * Takes the stop, so one function can serve all rows. The callbacks and `dispatch` must keep
   * their identity between renders, or `memo` redraws every row.
   */
  onMenu(stop: TripStop, menu: LoadRowMenu | null): void;
  onPhotograph(stop: TripStop): void;
  onWaive(stop: TripStop, reason: LoadWaiverReason): void;
  /** The buttons that call dispatch. */
  dispatch: ReactNode;
}

/**
 * One row of the load list, which comes into sight when its goods are next. A list may have sixty rows, so opening a
 * menu draws only its own row again.
 */
export const LoadRowCard = memo(function LoadRowCard(props: LoadRowCardProps) {
  const { row, total, armed, after, busy, menu, onMenu, onPhotograph } = props;
  // `done` goes before `armed`: a finished row is green even if it is also marked as next.
  const { stop, done } = row;
  // The menu button lies beside the tappable goods, not inside them, so pressing it doesn't ask
  // for a photo. With any menu open it closes the lot: from "waive" it goes to null, not back to
  // "menu". The key on the menu makes each menu mount afresh.
  return (
    <Opened topic={armed ? "" : null} after={after}>
      <Card tone={done ? "success" : armed ? "primary" : undefined}>
        <View>
          <Goods row={row} total={total} armed={armed} busy={busy} onPress={() => onPhotograph(stop)} />
          {!done && (
            <MenuButton stop={stop} open={menu !== null} onPress={() => onMenu(stop, menu ? null : "menu")} />
          )}
        </View>
        {!done && menu && (
          <Opened key={menu} style={styles.opened}>
            <Menu {...props} menu={menu} />
          </Opened>
        )}
      </Card>
    </Opened>
  );
});

/**
 * Picks the content by `menu`; what is left after the two checks is the first menu, whose buttons
 * move on by asking the parent for "waive" or "notOnTruck".
 */
function Menu({ row: { stop }, busy, menu, onMenu, onWaive, dispatch }: LoadRowCardProps) {
  const t = useT();
  if (menu === "waive") return <Waivers busy={busy} onWaive={(reason) => onWaive(stop, reason)} />;
  if (menu === "notOnTruck") {
    return (
      <>
        <AdaptedText weight="700">{t("driver.load.notOnTruckCall")}</AdaptedText>
        {dispatch}
      </>
    );
  }
  return (
    <>
      <Button title={t("driver.load.noPhoto")} variant="secondary" onPress={() => onMenu(stop, "waive")} />
      <Button
        title={t("driver.load.notOnTruck")}
        variant="secondary"
        onPress={() => onMenu(stop, "notOnTruck")}
      />
    </>
  );
}

interface GoodsProps extends Pick<LoadRowCardProps, "row" | "total" | "armed" | "busy"> {
  onPress(): void;
}

/** The goods of one customer; a tap opens the camera for them. */
function Goods({ row, total, armed, busy, onPress }: GoodsProps) {
  const { stop, position, size, done } = row;
  const { t, locale } = useI18n();
  const customer = customerLabel(stop, t, locale);
  const place = t("driver.load.position", { n: position, total });
  const site = siteName(stop, t, locale);
  const invoices = stop.invoiceNumbers.join(", ");
  const amount = sizeText(t, size);
  // An open row is named after its action, taking the photo; a finished one can't be pressed, so
  // it has just the customer's name.
  const name = done ? customer : t("driver.load.photoRow", { customer });
  // Empty texts and the `false` of an open row are filtered out before joining, so a stop without
  // a site leaves no stray ". " in the label.
  const spoken = [name, place, site, invoices, amount, done && loadedText(t, stop)];
  // Only an open row fades while busy. A finished row is disabled as well but keeps its full
  // strength, since it isn't waiting for anything.
  return (
    <Pressable
      role="button"
      aria-label={spoken.filter(Boolean).join(". ")}
      disabled={done || busy}
      onPress={onPress}
      style={({ pressed }) => [styles.goods, !done && busy && styles.off, pressed && styles.pressed]}
    >
      <View style={[styles.lines, !done && styles.besideMenu]}>
        <AdaptedText size="sm" tone="muted" weight="700">
          {place}
        </AdaptedText>
        <RecordText weight="700">{customer}</RecordText>
        {site !== "" && (
          <RecordText size="sm" tone="muted">
            {site}
          </RecordText>
        )}
        {invoices !== "" && <InvoiceNumbers size="sm" numbers={stop.invoiceNumbers} />}
      </View>
      <View style={styles.chips}>
        <ToneChip>{amount}</ToneChip>
        {done ? (
          <ToneChip tone="success">{loadedText(t, stop)}</ToneChip>
        ) : (
          armed && <ToneChip tone="primary">{t("driver.load.armed")}</ToneChip>
        )}
      </View>
    </Pressable>
  );
}

function MenuButton({ stop, open, onPress }: { stop: TripStop; open: boolean; onPress(): void }) {
  const palette = useTheme();
  const { t, locale } = useI18n();
  // The customer is part of the label, since the glyph is the same on every row and a screen
  // reader couldn't tell the buttons apart.
  return (
    <Pressable
      role="button"
      aria-label={`${t("driver.load.more")}: ${customerLabel(stop, t, locale)}`}
      aria-expanded={open}
      onPress={onPress}
      style={({ pressed }) => [
        styles.menu,
        { borderColor: palette.border },
        (open || pressed) && { backgroundColor: palette.subtle },
      ]}
    >
      <Glyph size={24} color={palette.text}>
        {marks.more}
      </Glyph>
    </Pressable>
  );
}

function Waivers({ busy, onWaive }: { busy: boolean; onWaive(reason: LoadWaiverReason): void }) {
  const t = useT();
  const title = t("driver.load.noPhoto");
  // Counts as a modal, so that a double tap on a reason doesn't open the camera for the goods that take its place.
  useCountedModal(true);
  return (
    <>
      <AdaptedText size="sm" weight="700">
        {title}
      </AdaptedText>
      {LOAD_WAIVER_REASONS.map((reason) => {
        // On screen the title stands once above the buttons; the spoken label repeats it, so that
        // a reason heard alone still makes sense.
        const label = loadWaiverLabel(t, reason);
        return (
          <Button
            key={reason}
            title={label}
            accessibilityLabel={`${title}: ${label}`}
            variant="secondary"
            disabled={busy}
            onPress={() => onWaive(reason)}
          />
        );
      })}
    </>
  );
}

/**
 * Half a load has a wording of its own; any other size is passed on as a count, so 3 gives the
 * "size" text with count 3.
 */
function sizeText(t: Translate, size: number): string {
  return size === 0.5 ? t("driver.load.halfLoad") : t("driver.load.size", { count: size });
}

/**
 * Meant for finished rows: it doesn't check that the goods are loaded, and takes a missing waiver
 * reason to mean that they are.
 */
function loadedText(t: Translate, { loadWaiverReason }: TripStop): string {
  if (!loadWaiverReason) return t("driver.load.loaded");
  return `${t("driver.load.noPhoto")} · ${loadWaiverLabel(t, loadWaiverReason)}`;
}

/**
 * The menu button is taken out of the layout and pinned to the top end corner, which changes sides
 * in right-to-left text. `besideMenu` therefore reserves its width plus a gap, and its height, so
 * that even a single short line keeps the chips from sliding under the button. A change to the
 * button's size has to be made in both styles.
 */
const styles = StyleSheet.create({
  opened: { gap: 12 },
  goods: { gap: spacing.sm },
  lines: { gap: spacing.xs },
  /**
   * Only these lines leave room for the menu button. The chips below have the card's whole width, so that they fit into
   * one row.
   */
  besideMenu: { minHeight: minTouchTarget, paddingEnd: minTouchTarget + spacing.sm },
  chips: { flexDirection: "row", flexWrap: "wrap", gap: spacing.sm },
  off: { opacity: 0.45 },
  pressed: { opacity: 0.6 },
  menu: {
    position: "absolute",
    top: 0,
    end: 0,
    width: minTouchTarget,
    height: minTouchTarget,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 1,
    borderRadius: radius.md,
  },
});
