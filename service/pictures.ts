import { crc32, deflateSync } from 'node:zlib';

/** Three columns by five rows for each digit, row after row. */
const DIGITS = [
  '111101101101111',
  '010110010010111',
  '111001111100111',
  '111001011001111',
  '101101111001001',
  '111100111001111',
  '111100111101111',
  '111001010010010',
  '111101111101111',
  '111101111001111',
];
const WIDTH = 120;
const HEIGHT = 48;
const CELL = 6;

function pngChunk(type: string, data: Buffer): Buffer {
  const chunk = Buffer.alloc(data.length + 12);
  chunk.writeUInt32BE(data.length);
  chunk.write(type, 4, 'latin1');
  data.copy(chunk, 8);
  chunk.writeUInt32BE(crc32(chunk.subarray(4, data.length + 8)), data.length + 8);
  return chunk;
}

function greyPng(width: number, height: number, shadeAt: (x: number, y: number) => number): Buffer {
  const rows = Buffer.alloc((width + 1) * height);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) rows[y * (width + 1) + x + 1] = shadeAt(x, y);
  }
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width);
  header.writeUInt32BE(height, 4);
  header[8] = 8;
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    pngChunk('IHDR', header),
    pngChunk('IDAT', deflateSync(rows)),
    pngChunk('IEND', Buffer.alloc(0)),
  ]);
}

/** The four digits, each at a height of its own, over specks: a PNG, which every image view can show. */
export function captchaPicture(answer: string): string {
  const tops = [...answer].map(() => 4 + Math.floor(Math.random() * 12));
  const png = greyPng(WIDTH, HEIGHT, (x, y) => {
    const place = Math.floor((x - 8) / 27);
    const column = Math.floor((x - 8 - place * 27) / CELL);
    const row = Math.floor((y - (tops[place] ?? 0)) / CELL);
    const isInk =
      column < 3 && row >= 0 && row < 5 && DIGITS[Number(answer[place])]?.[row * 3 + column] === '1';
    if (isInk) return 40 + Math.random() * 50;
    return Math.random() < 0.06 ? 150 : 245;
  });
  return `data:image/png;base64,${png.toString('base64')}`;
}

/** A picture for any path, always in the same colours: a person for a profile, a box for all else. */
export function placeholderPicture(path: string): string {
  const hash = crc32(path);
  const hue = hash % 360;
  const shape = !path.includes('/profile/')
    ? '<rect x="62" y="78" width="76" height="70" rx="8"/><path d="M62 78l14-24h48l14 24z" opacity=".7"/>'
    : '<circle cx="100" cy="78" r="26"/><path d="M50 156c0-30 22-44 50-44s50 14 50 44z" opacity=".7"/>';
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 200" width="400" height="400"><rect width="200" height="200" fill="hsl(${hue} 45% 90%)"/><g fill="hsl(${hue} 45% 45%)">${shape}</g></svg>`;
}
