/** A row as an old version stored it: the fields named in `Later` came afterwards and may be missing or null. */
export type OldRow<Current, Later extends keyof Current> = Omit<Current, Later> & {
  [Field in Later]?: Current[Field] | null;
};
