/*
 * Offers buttons that close the profile panel and open another page: the tracking notice for
 * drivers only, the workplace policy for every user.
 */
import { router } from "expo-router";
import { View } from "react-native";
import { sharedLocale } from "../../i18n/locales";
import { Button, layout } from "../kit";
import { useAuth } from "../session/auth-context";
import { androidFieldTab } from "../session/field-tab";
import { useI18n } from "../theme/i18n";
import { policyLabels } from "./policy-labels";

/** The profile panel's links to other pages. `close` closes the panel before a page opens. */
export function DriverProfileLinks({ close }: { close(): void }) {
  const { session } = useAuth();
  const { locale, t } = useI18n();
  // The one path to both pages. The panel closes before the navigation, so it isn't left open over
  // the new page.
  const open = (page: "/driver/tracking-notice" | "/workplace-policy") => {
    close();
    router.navigate(page);
  };
  // Being a driver is judged by the tab that the roles lead to; without a session there are no
  // roles.
  const isDriver = androidFieldTab(session?.roles ?? []) === "deliveries";
  return (
    <View style={layout.stack}>
      {isDriver && (
        <Button
          variant="secondary"
          title={t("driver.profile.notice")}
          onPress={() => open("/driver/tracking-notice")}
        />
      )}
      <Button
        variant="secondary"
        title={policyLabels[sharedLocale(locale)].link}
        onPress={() => open("/workplace-policy")}
      />
    </View>
  );
}
