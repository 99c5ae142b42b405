/** Files out of what the browser hands over. */
export const filesFromFileList = (list: ArrayLike<File> | null | undefined): File[] => Array.from(list ?? []);

const fileItems = ({ items }: DataTransfer) => Array.from(items ?? []).filter(({ kind }) => kind === 'file');

export function filesFromClipboard(data: DataTransfer | null | undefined): File[] {
  if (!data) return [];
  const files = fileItems(data).flatMap((item) => item.getAsFile() ?? []);
  return files.length ? files : filesFromFileList(data.files);
}

async function fileOf(entry: FileSystemFileEntry): Promise<File> {
  if (typeof entry.file !== 'function') throw new Error('Entry has no file() method.');
  const file = await new Promise<File>((resolve, reject) => entry.file(resolve, reject));
  const path = entry.fullPath.replace(/^\//, '');
  if (path && path !== file.name) {
    try {
      Object.defineProperty(file, 'webkitRelativePath', { value: path, configurable: true });
    } catch {
      // A file that can't be told its folder goes on without it.
    }
  }
  return file;
}

/** A folder gives its entries in portions, and an empty one when it has been read. */
async function entriesOf(folder: FileSystemDirectoryEntry): Promise<FileSystemEntry[]> {
  const reader = folder.createReader();
  const entries: FileSystemEntry[] = [];
  for (;;) {
    const portion = await new Promise<FileSystemEntry[]>((resolve, reject) =>
      reader.readEntries(resolve, reject),
    );
    if (!portion.length) return entries;
    entries.push(...portion);
  }
}

async function filesBelow(entry: FileSystemEntry | null): Promise<File[]> {
  if (entry?.isFile) return [await fileOf(entry as FileSystemFileEntry)];
  if (!entry?.isDirectory) return [];
  const files: File[] = [];
  for (const child of await entriesOf(entry as FileSystemDirectoryEntry)) {
    files.push(...(await filesBelow(child)));
  }
  return files;
}

/** The files that were dropped, those inside folders included. */
export async function filesFromDataTransfer(data: DataTransfer): Promise<File[]> {
  const items = fileItems(data);
  if (!items.length || items.some((item) => typeof item.webkitGetAsEntry !== 'function')) {
    return filesFromFileList(data.files);
  }
  // The browser empties the data at the end of the event, so all entries are taken first.
  const dropped = items.map((item) => item.webkitGetAsEntry());
  return (await Promise.all(dropped.map(filesBelow))).flat();
}
