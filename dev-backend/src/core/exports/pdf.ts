import { deflateSync } from 'node:zlib';
import { cellText, type ExportContent } from './content';
import { exportFont, printable } from './font';

const PAGE = { width: 595, height: 842, margin: 48 };
const INNER = PAGE.width - 2 * PAGE.margin;
const TEXT = 10.5;
const SMALL = 9;

/** Amounts are right-aligned. */
const AMOUNT = /^-?[\d\s]+([.,]\d+)?( ?(₽|руб\.))?$/;

const hex = (glyph: number) => glyph.toString(16).padStart(4, '0');

/** A4 pages with wrapped text and simple tables. */
export function pdfOf({ title, blocks }: ExportContent): Buffer {
  const font = exportFont();
  const used = new Map<number, string>();
  const pages: string[][] = [];
  let page: string[] = [];
  let y = 0;

  const widthOf = (text: string, size: number) =>
    [...text].reduce((sum, one) => sum + font.widthOf(font.glyphOf(one)), 0) * (size / 1000);

  const newPage = () => {
    page = [];
    pages.push(page);
    y = PAGE.height - PAGE.margin;
  };
  const room = (height: number) => {
    if (y - height < PAGE.margin) newPage();
  };
  const draw = (text: string, x: number, baseline: number, size: number) => {
    const glyphs = [...text].map((one) => {
      const glyph = font.glyphOf(one);
      used.set(glyph, one);
      return hex(glyph);
    });
    const at = `${x.toFixed(2)} ${baseline.toFixed(2)}`;
    page.push(`BT /F1 ${size} Tf ${at} Td <${glyphs.join('')}> Tj ET`);
  };

  function linesOf(text: string, size: number, width: number): string[] {
    return printable(text)
      .split('\n')
      .flatMap((paragraph) => {
        const lines: string[] = [];
        let line = '';
        for (const word of paragraph.split(' ')) {
          const longer = line ? `${line} ${word}` : word;
          if (widthOf(longer, size) <= width) {
            line = longer;
            continue;
          }
          if (line) lines.push(line);
          line = '';
          // A word that is wider than the line is cut.
          for (const one of word) {
            if (widthOf(line + one, size) > width && line) {
              lines.push(line);
              line = '';
            }
            line += one;
          }
        }
        return [...lines, line];
      });
  }

  function write(text: string, size: number, before: number) {
    y -= before;
    for (const line of linesOf(text, size, INNER)) {
      room(size * 1.4);
      y -= size * 1.4;
      draw(line, PAGE.margin, y, size);
    }
  }

  function writeTable(columns: readonly string[], rows: readonly (readonly string[])[]) {
    const wanted = columns.map((name, column) =>
      Math.min(
        220,
        Math.max(...[name, ...rows.map((row) => row[column] ?? '')].map((t) => widthOf(t, SMALL))) +
          10,
      ),
    );
    const right = columns.map(
      (_, column) => rows.length > 0 && rows.every((row) => AMOUNT.test(row[column] || '0')),
    );
    const scale = INNER / wanted.reduce((sum, width) => sum + width, 0);
    const widths = wanted.map((width) => width * scale);
    y -= 8;
    for (const row of [columns, ...rows]) {
      const cells = widths.map((width, column) => linesOf(row[column] ?? '', SMALL, width - 8));
      const height = Math.max(...cells.map((lines) => lines.length)) * SMALL * 1.35 + 6;
      room(height);
      let x = PAGE.margin;
      for (const [column, lines] of cells.entries()) {
        const width = widths[column] ?? 0;
        lines.forEach((line, n) => {
          const free = right[column] ? width - 6 - widthOf(line, SMALL) : 0;
          draw(line, x + 2 + free, y - SMALL - 2 - n * SMALL * 1.35, SMALL);
        });
        x += width;
      }
      y -= height;
      const line = `${PAGE.margin} ${y.toFixed(2)} m ${PAGE.margin + INNER} ${y.toFixed(2)} l S`;
      page.push(`${row === columns ? '0.4' : '0.8'} G 0.5 w ${line}`);
    }
  }

  newPage();
  write(title, 17, 0);
  for (const block of blocks) {
    if ('heading' in block) {
      // Never alone at the foot of a page.
      room(80);
      write(block.heading, 13, 12);
    } else if ('text' in block) write(block.text, TEXT, 6);
    else
      writeTable(
        block.columns,
        block.rows.map((row) => row.map(cellText)),
      );
  }
  return assemble(pages, used);
}

function assemble(pages: string[][], used: Map<number, string>): Buffer {
  const font = exportFont();
  const objects: Buffer[] = [];
  const add = (text: string, stream?: Buffer) => {
    const body = stream
      ? [Buffer.from(`${text}\nstream\n`), stream, Buffer.from('\nendstream')]
      : [Buffer.from(text)];
    objects.push(Buffer.concat(body));
    return objects.length;
  };
  const packed = (text: string) => {
    const stream = deflateSync(text);
    return add(`<< /Length ${stream.length} /Filter /FlateDecode >>`, stream);
  };

  const glyphs = [...used].sort(([a], [b]) => a - b);
  const fontFile = add(
    `<< /Length ${font.packed.length} /Length1 ${font.size} /Filter /FlateDecode >>`,
    font.packed,
  );
  const descriptor = add(
    `<< /Type /FontDescriptor /FontName /LiberationSans /Flags 32 /FontBBox [-544 -303 1301 980] /ItalicAngle 0 /Ascent ${font.ascent} /Descent ${font.descent} /CapHeight 729 /StemV 80 /FontFile2 ${fontFile} 0 R >>`,
  );
  const widths = glyphs.map(([glyph]) => `${glyph} [${font.widthOf(glyph)}]`).join(' ');
  const descendant = add(
    `<< /Type /Font /Subtype /CIDFontType2 /BaseFont /LiberationSans /CIDSystemInfo << /Registry (Adobe) /Ordering (Identity) /Supplement 0 >> /CIDToGIDMap /Identity /FontDescriptor ${descriptor} 0 R /W [${widths}] >>`,
  );
  // A block holds at most a hundred entries.
  const blocks = [];
  for (let start = 0; start < glyphs.length; start += 100) {
    const some = glyphs.slice(start, start + 100);
    const lines = some.map(
      ([glyph, one]) => `<${hex(glyph)}> <${Buffer.from(one, 'utf16le').swap16().toString('hex')}>`,
    );
    blocks.push(`${some.length} beginbfchar\n${lines.join('\n')}\nendbfchar`);
  }
  const toUnicode = packed(
    `/CIDInit /ProcSet findresource begin 12 dict begin begincmap\n/CMapName /Text def /CMapType 2 def\n1 begincodespacerange <0000> <FFFF> endcodespacerange\n${blocks.join('\n')}\nendcmap end end`,
  );
  const fontObject = add(
    `<< /Type /Font /Subtype /Type0 /BaseFont /LiberationSans /Encoding /Identity-H /DescendantFonts [${descendant} 0 R] /ToUnicode ${toUnicode} 0 R >>`,
  );
  const contents = pages.map((page) => packed(page.join('\n')));
  const parent = objects.length + pages.length + 1;
  const kids = contents.map((content) =>
    add(
      `<< /Type /Page /Parent ${parent} 0 R /MediaBox [0 0 ${PAGE.width} ${PAGE.height}] /Resources << /Font << /F1 ${fontObject} 0 R >> >> /Contents ${content} 0 R >>`,
    ),
  );
  add(
    `<< /Type /Pages /Count ${kids.length} /Kids [${kids.map((kid) => `${kid} 0 R`).join(' ')}] >>`,
  );
  const catalog = add(`<< /Type /Catalog /Pages ${parent} 0 R >>`);

  const parts = [Buffer.from('%PDF-1.7\n')];
  let length = parts[0]?.length ?? 0;
  const places = objects.map((object, n) => {
    const place = length;
    const part = Buffer.concat([
      Buffer.from(`${n + 1} 0 obj\n`),
      object,
      Buffer.from('\nendobj\n'),
    ]);
    parts.push(part);
    length += part.length;
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  const count = objects.length + 1;
  parts.push(
    Buffer.from(
      `xref\n0 ${count}\n0000000000 65535 f \n${places.join('')}trailer\n<< /Size ${count} /Root ${catalog} 0 R >>\nstartxref\n${length}\n%%EOF\n`,
    ),
  );
  return Buffer.concat(parts);
}
