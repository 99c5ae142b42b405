export type BuildSettings = {
  /** The extra settings of the build; an unset one is absent. */
  extra: Readonly<Record<string, string | undefined>>;
  version: string | undefined;
};
