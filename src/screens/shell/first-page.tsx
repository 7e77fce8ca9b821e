import { useEffect, useState } from "react";
import { Text, View } from "react-native";
import { config } from "../../services/config";

export function FirstPage() {
  const [answer, setAnswer] = useState("…");
  useEffect(() => {
    fetch(`${config.apiBaseUrl}/v1/health/db`)
      .then((response) => setAnswer(response.ok ? "The platform answers" : "The platform has a problem"))
      .catch(() => setAnswer("The platform does not answer"));
  }, []);
  return (
    <View role="main" style={{ flex: 1, alignItems: "center", justifyContent: "center", gap: 8 }}>
      <Text role="heading" style={{ fontSize: 30 }}>
        Tarvo
      </Text>
      <Text>{answer}</Text>
    </View>
  );
}
