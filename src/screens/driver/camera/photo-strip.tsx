import { useEffect, useState } from "react";
import { Image, Pressable, StyleSheet, View } from "react-native";
import { type Shot } from "../../../driver/photos";
import { useCore } from "../../../ui/core";
import { sameTap, type Tap } from "../../../ui/double-tap";
import { AdaptedText, layout } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { useTheme } from "../../../ui/theme/theme";
import { minTouchTarget, radius } from "../../../ui/theme/tokens";

interface PhotoStripProps {
  shots: readonly Pick<Shot, "clientId" | "uri">[];
  onRemove(clientId: string): void;
  /** Whether the photos are being saved with their step, so that none can be removed. */
  disabled?: boolean;
}

/** The photos taken for a stop. Removing a photo takes two taps, and two quick taps count as one. */
export function PhotoStrip({ shots, onRemove, disabled = false }: PhotoStripProps) {
  const { accessibility, clock } = useCore().phone;
  const palette = useTheme();
  const t = useT();
  const [armed, setArmed] = useState<Tap | null>(null);
  if (shots.length === 0) return null;

  const press = (clientId: string, count: string) => {
    const now = clock.now();
    const isArmed = armed?.key === clientId;
    if (isArmed && !sameTap(armed, clientId, now)) {
      setArmed(null);
      return onRemove(clientId);
    }
    setArmed({ key: clientId, at: now });
    if (!isArmed) accessibility.announce(`${t("driver.handover.removeConfirm")}: ${count}`);
  };
  return (
    <View style={layout.wrap}>
      {shots.map(({ clientId, uri }, index) => {
        const isArmed = armed?.key === clientId;
        const title = t(isArmed ? "driver.handover.removeConfirm" : "driver.handover.removePhoto");
        const count = t("driver.handover.photoCount", { count: index + 1, max: shots.length });
        return (
          <View key={clientId}>
            <Thumbnail uri={uri} />
            <Pressable
              role="button"
              aria-label={`${title}: ${count}`}
              disabled={disabled}
              onPress={() => press(clientId, count)}
              style={({ pressed }) => [
                styles.remove,
                disabled && styles.disabled,
                pressed && { backgroundColor: palette.subtle },
              ]}
            >
              <AdaptedText tone="danger" size="sm" weight={isArmed ? "700" : "400"} style={styles.title}>
                {title}
              </AdaptedText>
            </Pressable>
          </View>
        );
      })}
    </View>
  );
}

function Thumbnail({ uri }: { uri: string }) {
  const { photoFiles } = useCore().driver;
  const palette = useTheme();
  const [address, setAddress] = useState<string>();
  useEffect(() => {
    let shown = true;
    photoFiles.preview(uri).then(
      (found) => {
        if (shown) setAddress(found);
      },
      // A photo that can't be read leaves its frame empty.
      () => undefined,
    );
    return () => {
      shown = false;
    };
  }, [photoFiles, uri]);
  return (
    <Image
      accessibilityIgnoresInvertColors
      source={address === undefined ? undefined : { uri: address }}
      style={[styles.photo, { borderColor: palette.border, backgroundColor: palette.subtle }]}
    />
  );
}

const SIDE = 96;

const styles = StyleSheet.create({
  photo: { width: SIDE, height: SIDE, borderWidth: 1, borderRadius: radius.md },
  remove: {
    width: SIDE,
    minHeight: minTouchTarget,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: radius.md,
  },
  disabled: { opacity: 0.45 },
  title: { textAlign: "center" },
});
