import { Image, StyleSheet, View } from "react-native";
import { useAppearance } from "../theme/theme";
import { palettes } from "../theme/tokens";

export function BrandMark() {
  const { mode } = useAppearance();
  return (
    <View aria-hidden style={mode === "oled" && styles.backing}>
      <Image
        source={require("../../../assets/sv-mark.png") as number}
        resizeMode="contain"
        tintColor={mode === "grayscale" ? palettes.grayscale.text : undefined}
        style={styles.mark}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  mark: { width: 54, height: 20 },
  /**
   * A light background, which the mark's own colours need. It reaches outwards, so that the mark stays in line with the
   * text below.
   */
  backing: {
    backgroundColor: palettes.light.surface,
    borderRadius: 4,
    padding: 4,
    marginVertical: -4,
    marginStart: -4,
  },
});
