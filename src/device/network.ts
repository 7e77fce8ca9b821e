import { addNetworkStateListener, getNetworkStateAsync } from "expo-network";

export interface Network {
  /** False only when the system says that there is no connection. */
  isOnline(): Promise<boolean>;
  /**
   * Calls back when the connection comes, goes or is replaced by another one, and when a dead zone begins or ends in
   * which the phone stays connected. Returns the function that stops this.
   */
  onChange(listener: (online: boolean) => void): () => void;
}

export const network: Network = {
  isOnline: async () => (await getNetworkStateAsync()).isConnected !== false,
  onChange: (listener) => {
    let last = "";
    const subscription = addNetworkStateListener(({ type, isConnected, isInternetReachable }) => {
      // Android reports each change in the signal's strength, too: on the road, every few seconds.
      const state = [type, isConnected, isInternetReachable].join();
      if (state === last) return;
      last = state;
      listener(isConnected !== false);
    });
    return () => subscription.remove();
  },
};
