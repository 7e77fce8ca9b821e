import { router } from "expo-router";
import { Pressable, Text } from "react-native";

export default function EmptyPage() {
  return (
    <Pressable role="button" onPress={() => router.push("/next")}>
      <Text>Go on</Text>
    </Pressable>
  );
}
