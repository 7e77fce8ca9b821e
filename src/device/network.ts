import { addNetworkStateListener, getNetworkStateAsync } from "expo-network";

export interface Network {
  /** False only when the system says that there is no connection. */
  isOnline(): Promise<boolean>;
  /** Calls back at every change; gives the way to stop. */
  onChange(listener: (online: boolean) => void): () => void;
}

export const network: Network = {
  isOnline: async () => (await getNetworkStateAsync()).isConnected !== false,
  onChange: (listener) => {
    const subscription = addNetworkStateListener((state) => listener(state.isConnected !== false));
    return () => subscription.remove();
  },
};
