/*
 * Draws one contact of a stop: who he is, whether he can sign, his number, and shortcuts to call
 * or chat. Both links are made from the number as it was written. If it gives no call link, both
 * shortcuts are left out, but the number can still be read and selected.
 */
import { View } from "react-native";
import { AdaptedText, layout, RecordText, ToneChip } from "../../../ui/kit";
import { telUrl } from "../../../ui/tel-url";
import { useT } from "../../../ui/theme/i18n";
import { whatsappUrl } from "./links";
import { openFirst } from "./open-links";
import { StopShortcut } from "./stop-shortcut";

/**
 * Follows openFirst, so a replacement passed as a prop must also take a list of links and promise
 * a boolean.
 */
export type OpenLinks = typeof openFirst;

interface ContactRowProps {
  name: string;
  /** What the contact does at the site, in the screen's language. */
  role: string;
  mobile: string | null;
  canSign: boolean;
  openLinks?: OpenLinks;
}

export function ContactRow({ name, role, mobile, canSign, openLinks = openFirst }: ContactRowProps) {
  const t = useT();
  const call = telUrl(mobile);
  // Prefers a number that is no landline: from a text with a landline and then the mobile
  // 0520041874, the chat goes to the mobile. A landline on its own still gets a chat link.
  const chat = whatsappUrl(mobile);
  return (
    <View style={layout.stack}>
      <View style={layout.wrap}>
        <RecordText weight="600">{name}</RecordText>
        {role !== "" && (
          <AdaptedText size="sm" tone="muted">
            {role}
          </AdaptedText>
        )}
        {canSign && <ToneChip tone="success">{t("driver.stop.signs")}</ToneChip>}
      </View>
      {mobile && (
        <RecordText size="sm" tone="muted" selectable>
          {mobile}
        </RecordText>
      )}
      {call && (
        <View style={layout.row}>
          <StopShortcut
            icon="call"
            title={t("driver.stop.call")}
            accessibilityLabel={`${t("driver.stop.call")}: ${name}`}
            onPress={() => void openLinks([call])}
          />
          {chat && (
            <StopShortcut
              icon="whatsapp"
              title={t("driver.stop.whatsapp")}
              accessibilityLabel={`${t("driver.stop.whatsapp")}: ${name}`}
              onPress={() => void openLinks([chat])}
            />
          )}
        </View>
      )}
    </View>
  );
}
