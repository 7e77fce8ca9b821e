import { Redirect } from "expo-router";
import { useState } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { DriverHeaderBand } from "../../../ui/frame/driver-header-band";
import { LoadingScreen } from "../../../ui/frame/loading-screen";
import { goBackOr } from "../../../ui/go-back";
import { LargeButton, LinkButton, Notice } from "../../../ui/kit";
import { useGalleryAccess } from "../../../ui/session/gallery-access";
import { useT } from "../../../ui/theme/i18n";
import { useTheme } from "../../../ui/theme/theme";
import { spacing } from "../../../ui/theme/tokens";
import { WholeScreen } from "../../../ui/theme/whole-screen";
import { useWayBack } from "../../../ui/use-way-back";
import { fieldPilot } from "../../shell/edition";
import { SceneContent } from "./scene-content";
import { FIRST_ORIGIN, originAfter, type Scene, scenes, type ShowScene } from "./scenes";

export function GalleryRoute() {
  const access = useGalleryAccess(fieldPilot);
  if (access === "checking") return <LoadingScreen />;
  return access === "allowed" ? <Gallery /> : <Redirect href="/" />;
}

/** The driver's screens in all their states, on made-up data. */
function Gallery() {
  const palette = useTheme();
  const t = useT();
  const [{ scene, origin }, setPlace] = useState<{ scene: Scene | null; origin: Scene }>({
    scene: null,
    origin: FIRST_ORIGIN,
  });
  const [drawing, setDrawing] = useState(false);

  const show: ShowScene = (next) => {
    setDrawing(false);
    setPlace((place) => ({ scene: next, origin: originAfter(place.origin, next) }));
  };
  const back = () => {
    if (scene) show(null);
    else goBackOr("/");
  };
  useWayBack(back);
  const title = scene && scene !== "common.loading" ? scene : "driver.gallery.title";
  return (
    <WholeScreen style={{ backgroundColor: palette.background }}>
      <View style={styles.notice}>
        <Notice>{t("driver.gallery.sample")}</Notice>
      </View>
      <DriverHeaderBand title={t(title)} onHelp={() => show("driver.help.contacts")} />
      {/* The key makes each scene begin at its top. */}
      <ScrollView
        key={scene}
        style={styles.fill}
        contentContainerStyle={styles.content}
        keyboardShouldPersistTaps="handled"
        scrollEnabled={!drawing}
      >
        <LinkButton title={t("driver.back")} onPress={back} />
        {scene ? (
          <SceneContent scene={scene} show={show} origin={origin} onDrawing={setDrawing} />
        ) : (
          scenes.map((one) => <LargeButton key={one} title={t(one)} onPress={() => show(one)} />)
        )}
      </ScrollView>
    </WholeScreen>
  );
}

const styles = StyleSheet.create({
  notice: { paddingHorizontal: spacing.md, paddingVertical: spacing.sm },
  fill: { flex: 1 },
  content: { gap: spacing.md, padding: spacing.md },
});
