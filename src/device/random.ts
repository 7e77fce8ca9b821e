import { CryptoDigestAlgorithm, digestStringAsync, randomUUID } from "expo-crypto";

export interface Random {
  uuid(): string;
  /** 64 lower-case hexadecimal digits. */
  sha256(text: string): Promise<string>;
}

export const random: Random = {
  uuid: randomUUID,
  sha256: (text) => digestStringAsync(CryptoDigestAlgorithm.SHA256, text),
};
