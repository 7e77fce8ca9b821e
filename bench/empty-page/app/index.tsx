import { Text } from "react-native";

export default function EmptyPage() {
  return <Text>Ready</Text>;
}
