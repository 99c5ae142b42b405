import { useEffect, useMemo, useState } from 'react';
import { useLatest } from '@/core/useLatest';

/** A saved filter; the store reads nothing but its id. */
export type FilterPreset = { id: string };

export type FilterPresetProvider<Preset extends FilterPreset> = {
  list(): Promise<readonly Preset[]>;
  get(id: string): Promise<Preset | undefined>;
  /** Replaces the preset of the same id, which keeps its place. */
  save(preset: Preset): Promise<void>;
  remove(id: string): Promise<void>;
};

export function createInMemoryFilterPresetProvider<Preset extends FilterPreset>(
  initial: readonly Preset[] = [],
): FilterPresetProvider<Preset> {
  const presets = new Map(initial.map((preset) => [preset.id, preset]));
  return {
    list: async () => [...presets.values()],
    get: async (id) => presets.get(id),
    save: async (preset) => void presets.set(preset.id, preset),
    remove: async (id) => void presets.delete(id),
  };
}

/** The saved filters; a change that fails rejects, and the list stays as it was. */
export function useFilterPresets<Preset extends FilterPreset>(options: {
  provider: FilterPresetProvider<Preset>;
}) {
  const provider = useLatest(options.provider);
  const [presets, setPresets] = useState<readonly Preset[]>([]);
  const [loading, setLoading] = useState(true);
  const [error, setError] = useState<unknown>(null);

  const [operations] = useState(() => {
    let latestRun = 0;
    const reload = async () => {
      latestRun += 1;
      const run = latestRun;
      setLoading(true);
      try {
        const list = await provider.current.list();
        // An earlier list that comes late would bring back what has changed since.
        if (run !== latestRun) return;
        setPresets(list);
        setError(null);
      } catch (failure) {
        if (run === latestRun) setError(failure);
      } finally {
        if (run === latestRun) setLoading(false);
      }
    };
    return {
      reload,
      save: async (preset: Preset) => {
        await provider.current.save(preset);
        await reload();
      },
      remove: async (id: string) => {
        await provider.current.remove(id);
        await reload();
      },
    };
  });

  useEffect(() => void operations.reload(), [operations]);

  // Owners pass the record on, so it changes only with one of its members.
  return useMemo(() => ({ presets, loading, error, ...operations }), [presets, loading, error, operations]);
}
