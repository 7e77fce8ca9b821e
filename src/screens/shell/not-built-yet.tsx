import { usePathname } from "expo-router";
import { T } from "../../ui/kit";
import { Screen } from "../../ui/screen";

export function NotBuiltYet() {
  return (
    <Screen title={usePathname()}>
      <T>This page is not built yet.</T>
    </Screen>
  );
}
