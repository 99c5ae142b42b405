import { addNetworkStateListener, getNetworkStateAsync, type NetworkState } from 'expo-network';
import type { NetworkPlatform } from './network.types';

/** A connection whose reachability is not known counts as one that works. */
const isOnline = ({ isConnected, isInternetReachable }: NetworkState) =>
  isConnected === true && isInternetReachable !== false;

export const network: NetworkPlatform = {
  onChange(callback) {
    let isCurrent = true;
    const subscription = addNetworkStateListener((state) => {
      isCurrent = false;
      callback(isOnline(state));
    });
    // The events tell changes only; without this, a start without network would pass for an online one.
    getNetworkStateAsync().then(
      (state) => isCurrent && callback(isOnline(state)),
      () => {},
    );
    return () => {
      isCurrent = false;
      subscription.remove();
    };
  },
};
