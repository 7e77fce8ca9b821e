import { Pressable, Text } from "react-native";

export default function NextPage() {
  return (
    <Pressable role="button">
      <Text>Arrived</Text>
    </Pressable>
  );
}
