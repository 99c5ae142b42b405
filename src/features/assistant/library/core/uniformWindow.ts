export type UniformWindow = {
  startIndex: number;
  /** One past the last row to draw. */
  endIndex: number;
  paddingStart: number;
  paddingEnd: number;
  totalSize: number;
};

type Viewport = {
  itemCount: number;
  itemHeight: number;
  scrollTop: number;
  viewportHeight: number;
  /** Rows drawn beyond each edge. */
  overscan: number;
};

const EMPTY: UniformWindow = { startIndex: 0, endIndex: 0, paddingStart: 0, paddingEnd: 0, totalSize: 0 };

/** The rows to draw of a list whose rows are all of one height. */
export function computeUniformWindow(viewport: Viewport): UniformWindow {
  const { itemCount, itemHeight, scrollTop, viewportHeight, overscan } = viewport;
  if (!(itemCount > 0 && itemHeight > 0)) return EMPTY;
  const firstVisible = Math.floor(scrollTop / itemHeight);
  const visibleCount = Math.ceil(viewportHeight / itemHeight);
  // A list scrolled beyond its ends keeps its height.
  const withinList = (row: number) => Math.min(Math.max(row, 0), itemCount);
  const startIndex = withinList(firstVisible - overscan);
  const endIndex = withinList(firstVisible + visibleCount + overscan);
  return {
    startIndex,
    endIndex,
    paddingStart: startIndex * itemHeight,
    paddingEnd: (itemCount - endIndex) * itemHeight,
    totalSize: itemCount * itemHeight,
  };
}
