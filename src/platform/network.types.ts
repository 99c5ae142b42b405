export type NetworkPlatform = {
  /** Tells whether the internet can be reached, now and on every change; gives the function that ends it. */
  onChange(callback: (online: boolean) => void): () => void;
};
